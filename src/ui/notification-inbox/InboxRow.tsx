import type { NotificationModel } from '@/core/database'
import { IconTile, tintOf } from '../pieces'
import { notificationAgeLabel } from './age-label'
import styles from './inbox.module.css'
import { lookOf } from './look'

interface InboxRowProps {
  notification: NotificationModel
  position: number
  onTap: () => void
}

export function InboxRow({ notification, position, onTap }: InboxRowProps) {
  const { type, title, body, isRead, sentAt } = notification
  const { icon, colour } = lookOf(type)
  // Rows appear one after the other. Those out of sight must not still be waiting when somebody scrolls to them.
  const animationDelay = `${30 * Math.min(position, 10)}ms`
  return (
    <li className={styles.item} style={{ ...tintOf(colour), animationDelay }}>
      <button type="button" className={styles.row} data-unread={!isRead} onClick={onTap}>
        <IconTile size={40}>{icon}</IconTile>
        <span className={styles.text}>
          <span className={styles.title}>
            {title}
            {!isRead && <span className={styles.dot} role="img" aria-label="Belum dibaca" />}
          </span>
          <span className={styles.body}>{body}</span>
          <span className={styles.age}>{notificationAgeLabel(sentAt)}</span>
        </span>
      </button>
    </li>
  )
}
