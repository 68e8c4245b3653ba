import AssignmentTurnedInIcon from '@mui/icons-material/AssignmentTurnedInOutlined'
import CheckCircleIcon from '@mui/icons-material/CheckCircle'
import CloudDoneIcon from '@mui/icons-material/CloudDoneOutlined'
import CloudUploadIcon from '@mui/icons-material/CloudUploadOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import SwapHorizIcon from '@mui/icons-material/SwapHoriz'
import WarningIcon from '@mui/icons-material/WarningAmberOutlined'
import { IconTile, tintOf } from '@/ui/pieces'
import styles from './log.module.css'
import type { ActivityLogEntry } from './log-entries'

const looks = {
  attendance: { icon: <AssignmentTurnedInIcon />, colour: '#009688' },
  patrol: { icon: <ShieldIcon />, colour: '#105647' },
  violation: { icon: <WarningIcon />, colour: '#BA1A1A' },
  permit: { icon: <SwapHorizIcon />, colour: '#765A1B' },
  guest: { icon: <PersonIcon />, colour: '#607D8B' },
}

export function ActivityLogEntryCard({ entry }: { entry: ActivityLogEntry }) {
  const { kind, title, subtitle, trailing } = entry
  const { icon, colour } = looks[kind]
  return (
    <li className={styles.entry} style={tintOf(colour)}>
      <IconTile size={40}>{icon}</IconTile>
      <span className={styles.text}>
        <b>{title}</b>
        <span>{subtitle}</span>
      </span>
      {trailing === null && <CheckCircleIcon className={styles.good} />}
      {trailing && 'text' in trailing && (
        <span className={kind === 'violation' ? styles.points : styles.pill}>{trailing.text}</span>
      )}
      {trailing && 'isSent' in trailing && <SyncMark isSent={trailing.isSent} />}
    </li>
  )
}

function SyncMark({ isSent }: { isSent: boolean }) {
  return isSent ? (
    <CloudDoneIcon className={styles.good} titleAccess="Sudah terkirim" />
  ) : (
    <CloudUploadIcon className={styles.waiting} titleAccess="Belum terkirim" />
  )
}
