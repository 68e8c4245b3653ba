import AssignmentTurnedInIcon from '@mui/icons-material/AssignmentTurnedInOutlined'
import CheckCircleIcon from '@mui/icons-material/CheckCircle'
import CloudDoneIcon from '@mui/icons-material/CloudDoneOutlined'
import CloudUploadIcon from '@mui/icons-material/CloudUploadOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import SwapHorizIcon from '@mui/icons-material/SwapHoriz'
import WarningIcon from '@mui/icons-material/WarningAmberOutlined'
import { ListCard } from '@/ui/lists'
import { IconTile } from '@/ui/pieces'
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
  const { kind, title, subtitle } = entry
  const { icon, colour } = looks[kind]
  return (
    <ListCard
      accentColor={colour}
      lead={<IconTile size={40}>{icon}</IconTile>}
      title={title}
      text={subtitle}
      trailing={<Trailing entry={entry} />}
    />
  )
}

function Trailing({ entry: { kind, trailing } }: { entry: ActivityLogEntry }) {
  if (trailing === null) return <CheckCircleIcon className={styles.good} />
  if ('isSent' in trailing) return <SyncMark isSent={trailing.isSent} />
  return <span className={kind === 'violation' ? styles.points : styles.pill}>{trailing.text}</span>
}

function SyncMark({ isSent }: { isSent: boolean }) {
  return isSent ? (
    <CloudDoneIcon className={styles.good} titleAccess="Sudah terkirim" />
  ) : (
    <CloudUploadIcon className={styles.waiting} titleAccess="Menunggu dikirim" />
  )
}
