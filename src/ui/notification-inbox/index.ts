export { NotificationBell, showNotificationInbox } from './NotificationBell'
export { openNotifiedPage } from './open-notified-page'
