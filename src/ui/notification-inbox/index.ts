export { NotificationBell } from './NotificationBell'
export { openNotifiedPage } from './open-notified-page'
