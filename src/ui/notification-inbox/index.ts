export { NotificationBell, showNotificationInbox } from './NotificationBell'
