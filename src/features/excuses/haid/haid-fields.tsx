import { toWib, type WibTime } from '@/core/time'
import { DateField } from '../input/DateField'
import { addDaysInclusive, firstPickableDay } from '../input/days'
import styles from '../input/input.module.css'
import type { FieldsProps } from '../input/kind'
import { HaidHistoryReview } from './HaidHistoryReview'

export interface HaidForm {
  readonly startDate: WibTime
  readonly endDate: WibTime
}

/** A longer period is extended later, with a reason. */
const lastDayFrom = (startDate: WibTime) => addDaysInclusive(startDate, 7)

export const haidFormFrom = (startDate: WibTime): HaidForm => ({ startDate, endDate: lastDayFrom(startDate) })

export function HistoryOfStudent({ selectedStudent, form }: FieldsProps<HaidForm>) {
  if (!selectedStudent) return null
  const { serverId } = selectedStudent
  return <HaidHistoryReview key={serverId} siswaId={serverId} newStart={form.startDate} />
}

export function HaidDates({ form: { startDate, endDate }, change, accent }: FieldsProps<HaidForm>) {
  return (
    <div className={styles.pair}>
      <DateField
        label="Tanggal Mulai *"
        first={firstPickableDay}
        last={toWib()}
        accent={accent}
        value={startDate}
        onChange={day => change(haidFormFrom(day))}
      />
      <DateField
        label="Estimasi Selesai *"
        first={startDate}
        last={lastDayFrom(startDate)}
        accent={accent}
        value={endDate}
        onChange={day => change({ endDate: day })}
      />
    </div>
  )
}
