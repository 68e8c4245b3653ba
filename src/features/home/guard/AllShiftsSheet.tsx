import type { DashboardState } from '@/core/dashboard'
import type { ScheduleModel } from '@/core/database'
import type { Container } from '@/core/state'
import { tintOf } from '@/ui/pieces'
import { shiftModules } from './duty-modules'
import { showGuardSheet } from './GuardSheet'
import styles from './sheets.module.css'
import { guardSlotColor, guardSlotLabel, hoursOf, isDayOff, shiftDateLabel } from './shifts'

export function showAllShiftsSheet(container: Container, opened: DashboardState): void {
  showGuardSheet(container, {
    title: 'Semua Jadwal Shift (1 Bulan)',
    opened,
    modules: shiftModules,
    count: ({ schedules }) => schedules.length,
    empty: 'Tidak ada jadwal untuk 30 hari ke depan.',
    list: ({ schedules }) => <ShiftList shifts={schedules} />,
  })
}

function ShiftList({ shifts }: { shifts: readonly ScheduleModel[] }) {
  return (
    <ul>
      {shifts.map(shift => (
        <li
          key={shift.serverId}
          className={styles.shift}
          style={tintOf(isDayOff(shift) ? 'var(--outline)' : guardSlotColor(shift.guardIndex))}
          data-off={isDayOff(shift) || undefined}
        >
          <span className={styles.name}>
            <b>{shift.shiftName}</b>
            <span>{shiftDateLabel(shift.date)}</span>
          </span>
          {isDayOff(shift) && <small>Libur</small>}
          <span className={styles.hours}>
            <b>{hoursOf(shift)}</b>
            <span>{guardSlotLabel(shift.guardIndex)}</span>
          </span>
        </li>
      ))}
    </ul>
  )
}
