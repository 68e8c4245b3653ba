export { NotificationBell } from './NotificationBell'
export { openNews } from './open-notification'
