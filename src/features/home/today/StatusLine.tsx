import { dashboardProvider } from '@/core/dashboard'
import { openPage, useMayOpen } from '@/ui/open-page'
import { useContainer, usePart } from '@/ui/state'
import { checkInModules, useDutyArrival } from '../guard/duty-modules'
import { type StatusChip, statusChipsFor } from './status-chips'
import styles from './today.module.css'

interface StatusLineProps {
  role: string
  /** What is known of a guardian's child. */
  childChips: readonly StatusChip[]
}

export function StatusLine({ role, childChips }: StatusLineProps) {
  const container = useContainer()
  const totalSantri = usePart(dashboardProvider, state => state.totalSantri)
  const shiftAttendance = usePart(dashboardProvider, state => state.shiftAttendance)
  const activeSchedule = usePart(dashboardProvider, state => state.activeSchedule)
  const schedules = usePart(dashboardProvider, state => state.schedules)
  const isDutyKnown = useDutyArrival(checkInModules) === 'arrived'
  const mayOpen = useMayOpen()
  const chips = [
    ...statusChipsFor(role, { totalSantri, shiftAttendance, activeSchedule, schedules }, isDutyKnown),
    ...childChips,
  ].filter(({ location }) => !location || mayOpen(location))
  if (chips.length === 0) return null
  return (
    <ul className={styles.chips} aria-label="Status hari ini">
      {chips.map(({ label, tone, location }) => (
        <li key={label}>
          {location ? (
            <button
              type="button"
              className={styles.chip}
              data-tone={tone}
              onClick={() => void openPage(container, location, 'Absensi Satpam')}
            >
              {label}
            </button>
          ) : (
            <span className={styles.chip} data-tone={tone}>
              {label}
            </span>
          )}
        </li>
      ))}
    </ul>
  )
}
