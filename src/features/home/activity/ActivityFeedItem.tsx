import CheckCircleIcon from '@mui/icons-material/CheckCircleOutlined'
import DirectionsRunIcon from '@mui/icons-material/DirectionsRunOutlined'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import WarningIcon from '@mui/icons-material/WarningAmberOutlined'
import type { NotificationModel } from '@/core/database'
import { IconTile, tintOf } from '@/ui/pieces'
import styles from './feed.module.css'
import { formatRelativeTime } from './relative-time'

const attendance = { icon: <CheckCircleIcon />, colour: '#2E5444' }
const marks = new Map([
  ['VIOLATION', { icon: <WarningIcon />, colour: '#BA1A1A' }],
  ['ABSENSI', attendance],
  ['ATTENDANCE', attendance],
  ['EXIT_PERMIT', { icon: <DirectionsRunIcon />, colour: '#765A1B' }],
])
const otherwise = { icon: <InfoIcon />, colour: '#105647' }

interface ActivityFeedItemProps {
  notification: NotificationModel
  position: number
  /** How many items are shown. */
  count: number
}

/** One piece of news on the line that joins it to the older ones. */
export function ActivityFeedItem({ notification, position, count }: ActivityFeedItemProps) {
  const { title, body, type, sentAt } = notification
  const { icon, colour } = marks.get(type) ?? otherwise
  return (
    <article className={styles.item} style={tintOf(colour)} data-last={position === count - 1 || undefined}>
      <div className={styles.card}>
        <div className={styles.text}>
          <time dateTime={sentAt.toISOString()}>{formatRelativeTime(sentAt)}</time>
          <p>
            <b>{title}</b> {body}
          </p>
        </div>
        <IconTile size={40}>{icon}</IconTile>
      </div>
    </article>
  )
}
