import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import type { DashboardState } from '@/core/dashboard'
import { formatYmd, toWib } from '@/core/time'
import { Strip } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import { ScheduleCard } from '../ScheduleCard'
import { EmptySection } from '../Section'
import { showAllShiftsSheet } from './AllShiftsSheet'
import {
  guardSlotColor,
  guardSlotLabel,
  hoursOf,
  isDayOff,
  nextShifts,
  runsSinceBefore,
  shiftDateLabel,
} from './shifts'

/** The running shift and those of today and tomorrow. */
export function ShiftScheduleStrip({ state }: { state: DashboardState }) {
  const container = useContainer()
  const now = toWib()
  const today = formatYmd(now)
  const shifts = nextShifts(state, today, formatYmd(now.plusDays(1)))
  if (shifts.length === 0) return <EmptySection>Tidak ada shift untuk hari ini dan besok.</EmptySection>
  return (
    <Strip>
      {shifts.map(shift => {
        const isRunning = runsSinceBefore(shift, state, today)
        return (
          <ScheduleCard
            key={shift.serverId}
            icon={<ShieldIcon />}
            title={shift.shiftName}
            timeText={hoursOf(shift)}
            badge={isRunning ? 'AKTIF' : isDayOff(shift) ? 'LIBUR' : 'SHIFT'}
            caption={shiftDateLabel(shift.date)}
            detail={guardSlotLabel(shift.guardIndex)}
            accentColor={guardSlotColor(shift.guardIndex)}
            active={isRunning}
            finished={false}
            onTap={() => showAllShiftsSheet(container, state)}
          />
        )
      })}
    </Strip>
  )
}
