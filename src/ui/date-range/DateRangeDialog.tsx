import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import { useState } from 'react'
import { type DateRange, DayPicker } from 'react-day-picker'
import { id } from 'react-day-picker/locale'
import { formatWib, toWib, type WibTime } from '@/core/time'
import { tintOf } from '../pieces'
import styles from './date-range.module.css'
import { calendarDay, schoolDay } from './days'

export interface DayRange {
  readonly from: WibTime
  readonly to: WibTime
}

export interface DateRangeRequest {
  first: WibTime
  last: WibTime
  initial?: DayRange | null
  title?: string
  confirm?: string
  /** The colour of the chosen days and of the confirming button. */
  accent?: string
}

interface DateRangeDialogProps extends DateRangeRequest {
  close: (range?: DayRange) => void
}

export function DateRangeDialog({
  first,
  last,
  initial,
  title = 'Pilih Rentang Tanggal',
  confirm = 'Simpan',
  accent,
  close,
}: DateRangeDialogProps) {
  const [range, setRange] = useState<DateRange | undefined>(
    initial ? { from: calendarDay(initial.from), to: calendarDay(initial.to) } : undefined,
  )
  const from = range?.from && schoolDay(range.from)
  const to = range?.to && schoolDay(range.to)
  const day = (time: WibTime | undefined, missing: string) => (time ? formatWib(time, 'd MMM yyyy') : missing)
  return (
    <div className={styles.dialog} style={tintOf(accent)}>
      <h2 className={styles.title}>{title}</h2>
      <p className={styles.chosen} aria-live="polite">
        {day(from, 'Tanggal awal')} – {day(to, 'Tanggal akhir')}
      </p>
      <DayPicker
        mode="range"
        locale={id}
        weekStartsOn={1}
        captionLayout="dropdown"
        classNames={{ root: `rdp-root ${styles.calendar}` }}
        selected={range}
        onSelect={setRange}
        defaultMonth={range?.from ?? calendarDay(toWib())}
        today={calendarDay(toWib())}
        startMonth={calendarDay(first)}
        endMonth={calendarDay(last)}
        disabled={{ before: calendarDay(first), after: calendarDay(last) }}
      />
      <DialogActions>
        <Button onClick={() => close()}>Batal</Button>
        <Button
          variant="contained"
          disabled={!from}
          style={from && { background: 'var(--tint)', color: 'var(--on-tint)' }}
          onClick={() => from && close({ from, to: to ?? from })}
        >
          {confirm}
        </Button>
      </DialogActions>
    </div>
  )
}
