import type { DashboardState } from '@/core/dashboard'
import type { Container } from '@/core/state'
import { overlaysProvider } from '@/ui/overlays'
import { tintOf } from '@/ui/pieces'
import { GuardSheet } from './GuardSheet'
import styles from './sheets.module.css'
import { guardSlotColor, guardSlotLabel, hoursOf, isDayOff, shiftDateLabel } from './shifts'

type Plan = Pick<DashboardState, 'schedules' | 'hasLoadFailed'>

export function showAllShiftsSheet(container: Container, plan: Plan): void {
  void container
    .get(overlaysProvider.notifier)
    .sheet(close => <AllShiftsSheet {...plan} close={close} />, { label: 'Semua Jadwal Shift (1 Bulan)' })
}

function AllShiftsSheet({ schedules, hasLoadFailed, close }: Plan & { close: () => void }) {
  return (
    <GuardSheet
      title="Semua Jadwal Shift (1 Bulan)"
      close={close}
      count={schedules.length}
      hasLoadFailed={hasLoadFailed}
      empty="Tidak ada jadwal untuk 30 hari ke depan."
    >
      <ul className={styles.shifts}>
        {schedules.map(shift => (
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
    </GuardSheet>
  )
}
