import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import type { ReactNode } from 'react'
import type { PropsBase } from 'react-day-picker'
import { id } from 'react-day-picker/locale'
import { formatWib, toWib, type WibTime } from '@/core/time'
import { tintOf } from '../pieces'
import styles from './date-range.module.css'
import { calendarDay } from './days'

export interface CalendarRequest {
  first: WibTime
  last: WibTime
  title?: string
  confirm?: string
  /** The colour of the chosen days and of the confirming button. */
  accent?: string
}

interface CalendarDialogProps extends Pick<CalendarRequest, 'title' | 'confirm' | 'accent'> {
  /** The choice in words. */
  chosen: string
  /** Left out until there is a choice. */
  onConfirm: (() => void) | undefined
  onCancel: () => void
  /** The calendar. */
  children: ReactNode
}

export function CalendarDialog(props: CalendarDialogProps) {
  const { title, chosen, confirm = 'Simpan', accent, onConfirm, onCancel, children } = props
  return (
    <div className={styles.dialog} style={tintOf(accent)}>
      <div className={styles.choice}>
        <h2 className={styles.title}>{title}</h2>
        <p className={styles.chosen} aria-live="polite">
          {chosen}
        </p>
        {children}
      </div>
      <DialogActions>
        <Button onClick={onCancel}>Batal</Button>
        <Button
          variant="contained"
          disabled={!onConfirm}
          style={onConfirm && { background: 'var(--tint)', color: 'var(--on-tint)' }}
          onClick={onConfirm}
        >
          {confirm}
        </Button>
      </DialogActions>
    </div>
  )
}

/** What all calendars have in common; this one opens on the month of `shown`. */
export function calendarProps({ first, last }: CalendarRequest, shown: Date | undefined): PropsBase {
  const today = calendarDay(toWib())
  return {
    locale: id,
    weekStartsOn: 1,
    captionLayout: 'dropdown',
    classNames: { root: `rdp-root ${styles.calendar}` },
    defaultMonth: shown ?? today,
    today,
    startMonth: calendarDay(first),
    endMonth: calendarDay(last),
    disabled: { before: calendarDay(first), after: calendarDay(last) },
  }
}

export const dayLabel = (day: WibTime) => formatWib(day, 'd MMM yyyy')
