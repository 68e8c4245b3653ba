import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import LocationIcon from '@mui/icons-material/LocationOnOutlined'
import CircleIcon from '@mui/icons-material/RadioButtonUnchecked'
import ClockIcon from '@mui/icons-material/Schedule'
import { formatLongDateId, formatWib } from '@/core/time'
import { InfoChip } from '@/ui/pieces'
import type { SpecialTaskStatus } from '../events/task-status'
import { honorText } from './honor'
import type { AttendedTask } from './special-tasks'
import styles from './tasks.module.css'

/** One event, and how far the guard has come with it. */
export function SpecialTaskCard({ task, status }: AttendedTask) {
  const { checkInTime, checkOutTime } = status
  const description = task.description?.trim()
  return (
    <li className={styles.task} data-running={(checkInTime && !checkOutTime) || undefined}>
      <header>
        <h3>{task.eventName}</h3>
        <span className={styles.gain}>+{honorText(task.honor)}</span>
      </header>
      <p className={styles.fact}>
        <CalendarIcon />
        {formatLongDateId(task.date)}
      </p>
      <p className={styles.fact}>
        <ClockIcon />
        {task.startTime} – {task.endTime} WIB
      </p>
      <p className={styles.fact}>
        <LocationIcon />
        Radius Presensi: maks. {task.radiusLimit} meter
      </p>
      {description && <p className={styles.description}>{description}</p>}
      <footer>
        <StatusChip {...status} />
        {checkOutTime && <span>Tugas Selesai</span>}
      </footer>
    </li>
  )
}

function StatusChip({ checkInTime, checkOutTime }: SpecialTaskStatus) {
  if (checkOutTime) {
    return <InfoChip icon={<CheckIcon />} label="Selesai (Honor Siap Cair)" color="#2E7D32" />
  }
  if (checkInTime) {
    const since = formatWib(checkInTime, 'HH:mm WIB')
    return <InfoChip icon={<ClockIcon />} label={`Sedang Bertugas (Masuk ${since})`} color="#9A5B00" />
  }
  return <InfoChip icon={<CircleIcon />} label="Belum Hadir" color="#5F6B67" />
}
