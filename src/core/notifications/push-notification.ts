import { readStoredUser, wasRefused } from '@/core/session/store'
import { browserPlatform, type Platform } from '@/platform'
import type { PushMessage } from '@/platform/push'
import { nextNotificationId, showLocalNotification } from './local-notification'
import {
  defaultNotificationSettings,
  isPushMuted,
  type NotificationSettings,
  readNotificationSettings,
} from './settings'

/** Stores the last push until a synchronisation has brought its news. The page may be closed before that. */
export const unfetchedPush = 'push_unfetched'

type Device = Pick<Platform, 'localNotifications' | 'preferences' | 'secrets'>

/** The same id each time, so that it stands in the status bar only once. */
const signInAgain = {
  id: 0,
  channel: 'zerera_default',
  title: 'Ada pemberitahuan baru',
  body: 'Sesi Anda telah berakhir. Silakan masuk kembali untuk membacanya.',
  payload: '',
} as const

/**
 * Shows what the school has pushed, unless it is muted, or meant for somebody who has signed out. Whom the school has
 * signed out may not know it, and hears that news waits.
 */
export async function showPushNotification(
  device: Device,
  { title, body, data }: PushMessage,
  settings: NotificationSettings,
  id: number,
): Promise<void> {
  if (title === null && body === null) return
  if (isPushMuted(settings, data.type)) {
    console.debug(
      `🔕 [NotificationManager] FCM notification for category ${data.type} muted by user settings.`,
    )
    return
  }
  if (!(await readStoredUser(device.secrets))) {
    if (await wasRefused(device))
      await showLocalNotification(device.localNotifications, signInAgain, settings)
    return
  }
  // A tap hands back the payload only, and sometimes only the texts name the student.
  const texts = { title: title ?? '', body: body ?? '', payload: JSON.stringify({ ...data, title, body }) }
  await showLocalNotification(
    device.localNotifications,
    { id, channel: 'zerera_default', ...texts },
    settings,
  )
}

/** The service worker's part: a browser shows nothing by itself when a push arrives. Gives the notification's id. */
export async function receivePush(message: PushMessage, device: Device = browserPlatform()): Promise<number> {
  console.debug(`📥 [FCM BACKGROUND] Received message: ${message.messageId}`)
  const id = nextNotificationId()
  const warn = (error: unknown) => console.warn(`⚠️ [NotificationManager] ${error}`)
  // The worker lives for this one message: the switches are read anew each time.
  const settings = await readNotificationSettings(device.preferences).catch(() => defaultNotificationSettings)
  await showPushNotification(device, message, settings, id).catch(warn)
  await device.preferences.set(unfetchedPush, id).catch(warn)
  return id
}
