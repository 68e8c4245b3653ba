import BeachAccessIcon from '@mui/icons-material/BeachAccessOutlined'
import BlockIcon from '@mui/icons-material/Block'
import CampaignIcon from '@mui/icons-material/CampaignOutlined'
import ScheduleIcon from '@mui/icons-material/ScheduleOutlined'
import type { DashboardState } from '@/core/dashboard'
import type { ScheduleModel } from '@/core/database'
import { isTaskOfDay } from '@/core/duty'
import { formatYmd, toWib } from '@/core/time'
import { honorLabel, hoursOf, isDayOff, marksOf, shiftsOfToday } from './shifts'
import styles from './shifts.module.css'

/** A guard's shifts and special tasks of today. */
export function TodayShiftCard({ state }: { state: DashboardState }) {
  const now = toWib()
  const today = formatYmd(now)
  const shifts = shiftsOfToday(state, today)
  const tasks = state.specialTasks.filter(task => isTaskOfDay(task, now))
  return (
    <ul className={styles.today} aria-label="Tugas hari ini">
      {shifts.map(shift => (
        <ShiftRow key={shift.serverId} shift={shift} state={state} today={today} />
      ))}
      {shifts.length === 0 && (
        <li className={styles.line}>
          {tasks.length > 0 ? <BeachAccessIcon /> : <ScheduleIcon />}
          <span>{tasks.length > 0 ? 'Shift Rutin: Libur / Off-Duty' : 'Tidak Ada Shift Hari Ini'}</span>
        </li>
      )}
      {tasks.map(task => (
        <li key={task.serverId} className={styles.line} data-kind="task">
          <CampaignIcon />
          <span>
            Tugas: {task.eventName} ({task.date !== today && 'kemarin '}
            <span className={styles.hours}>{hoursOf(task)})</span>
          </span>
          <small>{honorLabel(task)}</small>
        </li>
      ))}
    </ul>
  )
}

interface ShiftRowProps {
  shift: ScheduleModel
  state: DashboardState
  today: string
}

function ShiftRow({ shift, state, today }: ShiftRowProps) {
  const isActive = shift.serverId === state.activeSchedule?.serverId
  const kind = isDayOff(shift) ? 'off' : isActive ? 'active' : undefined
  return (
    <li className={styles.line} data-kind={kind}>
      {kind === 'off' ? <BlockIcon /> : <ScheduleIcon />}
      <span>
        {shift.shiftName}: {hoursOf(shift)}
      </span>
      {marksOf(shift, state, today).map(mark => (
        <small key={mark} data-mark={mark}>
          {mark}
        </small>
      ))}
    </li>
  )
}
