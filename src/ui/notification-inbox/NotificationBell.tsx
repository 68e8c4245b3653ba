import BellIcon from '@mui/icons-material/NotificationsNoneOutlined'
import IconButton from '@mui/material/IconButton'
import { notificationStoreProvider } from '@/core/notifications'
import type { Container } from '@/core/state'
import { lightHaptic } from '../haptic'
import { overlaysProvider } from '../overlays'
import { useContainer, usePart } from '../state'
import styles from './inbox.module.css'
import { NotificationInboxSheet } from './NotificationInboxSheet'

/** The way into the inbox, with the number of entries that wait to be read. */
export function NotificationBell({ className }: { className?: string }) {
  const container = useContainer()
  const unread = usePart(notificationStoreProvider, state => state.unreadCount)
  return (
    <IconButton
      className={className}
      aria-label={unread ? `Pemberitahuan, ${unread} belum dibaca` : 'Pemberitahuan'}
      onClick={() => showNotificationInbox(container)}
    >
      <BellIcon />
      {unread > 0 && <span className={styles.badge}>{unread < 10 ? unread : '9+'}</span>}
    </IconButton>
  )
}

function showNotificationInbox(container: Container): void {
  lightHaptic(container)
  void container
    .get(overlaysProvider.notifier)
    .sheet(close => <NotificationInboxSheet close={close} />, { label: 'Pemberitahuan' })
}
