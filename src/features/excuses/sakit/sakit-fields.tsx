import { formatYmd, toWib, type WibTime } from '@/core/time'
import { SelectEntry, TextEntry } from '@/ui/entries'
import { DateField } from '../input/DateField'
import { firstPickableDay, lastPickableDay } from '../input/days'
import styles from '../input/input.module.css'
import type { FieldsProps } from '../input/kind'

export interface SakitForm {
  readonly startDate: WibTime
  readonly endDate: WibTime
  readonly diagnosis: string
  readonly severity: string
  readonly careType: string
}

const severities = ['Ringan', 'Sedang', 'Berat']
const careTypes = ['Rawat Jalan', 'Rawat Inap']
/** "Rawat Jalan" is "RAWAT_JALAN" to the school. */
const codeOf = (label: string) => label.toUpperCase().replace(' ', '_')

export const sakitFormFrom = (today: WibTime): SakitForm => ({
  startDate: today,
  endDate: today.plusDays(2),
  diagnosis: '',
  severity: 'Ringan',
  careType: 'Rawat Jalan',
})

export const sakitBody = ({ startDate, endDate, diagnosis, severity, careType }: SakitForm) => ({
  tanggalMulai: formatYmd(startDate),
  tanggalSelesai: formatYmd(endDate),
  jenisSakit: diagnosis.trim(),
  tingkatKeparahan: codeOf(severity),
  tipeRawat: codeOf(careType),
})

export function Diagnosis({ form, change, problemOf }: FieldsProps<SakitForm>) {
  return (
    <>
      <TextEntry
        label="Jenis Sakit / Diagnosa *"
        placeholder="Misal: Demam, Flu, Maag..."
        value={form.diagnosis}
        problem={problemOf('diagnosis')}
        autoCapitalize="sentences"
        onChange={diagnosis => change({ diagnosis })}
      />
      <div className={styles.pair}>
        <SelectEntry
          label="Keparahan *"
          value={form.severity}
          options={severities}
          onChange={severity => change({ severity })}
        />
        <SelectEntry
          label="Tipe Rawat *"
          value={form.careType}
          options={careTypes}
          onChange={careType => change({ careType })}
        />
      </div>
    </>
  )
}

export function SakitDates({ form: { startDate, endDate }, change, accent }: FieldsProps<SakitForm>) {
  const calendar = { first: firstPickableDay, last: lastPickableDay(toWib()), accent }
  return (
    <div className={styles.pair}>
      <DateField
        {...calendar}
        label="Tanggal Mulai *"
        value={startDate}
        onChange={day => change({ startDate: day, ...(endDate < day && { endDate: day.plusDays(3) }) })}
      />
      <DateField
        {...calendar}
        label="Estimasi Selesai *"
        value={endDate}
        onChange={day => change({ endDate: day })}
      />
    </div>
  )
}
