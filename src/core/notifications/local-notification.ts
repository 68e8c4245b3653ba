import type { LocalNotifications } from '@/platform/notifications'
import type { NotificationSettings } from './settings'

/** Starts at random, so that a page and the service worker do not replace each other's notifications. */
let counter = Math.floor(Math.random() * 2048)

/** Fits a signed 32-bit number, as Android wants it. */
export function nextNotificationId(now = Date.now()): number {
  counter = (counter + 1) % 2048
  return ((Math.floor(now / 1000) & 0x7ffff) << 11) | counter
}

type Shown = Parameters<LocalNotifications['show']>[0]

export function showLocalNotification(
  localNotifications: LocalNotifications,
  notification: Omit<Shown, 'id' | 'visibility'> & Partial<Pick<Shown, 'id'>>,
  { showOnLockScreen }: NotificationSettings,
): Promise<void> {
  const visibility = showOnLockScreen ? 'public' : 'secret'
  return localNotifications.show({ ...notification, id: notification.id ?? nextNotificationId(), visibility })
}
