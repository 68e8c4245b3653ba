import { closeNotifications, inStatusBar, secretText } from './notification-secrecy'
import { activeRegistration, currentRegistration, ownFile } from './own-files'

export interface LocalNotification {
  readonly id: number
  readonly channel: 'ordana_events' | 'zerera_default'
  readonly title: string
  readonly body: string
  /** JSON text, handed back when the notification is tapped. */
  readonly payload: string
  /** "secret" keeps it off the lock screen. */
  readonly visibility: 'public' | 'secret'
  readonly silent?: boolean
}

export interface LocalNotifications {
  /** Shows nothing, without an error, when the person has forbidden notifications. */
  show(notification: LocalNotification): Promise<void>
  /** Takes all of the application's notifications out of the status bar. */
  clear(): Promise<void>
}

export function browserNotifications(): LocalNotifications {
  return {
    async show(notification) {
      if (Notification.permission !== 'granted') return
      const registration = await activeRegistration()
      if (!registration) throw new Error('No service worker is there to show notifications.')
      const { id, payload, silent, visibility } = notification
      const tag = String(id)
      const { title, body } =
        visibility === 'secret' ? secretText(notification, tag, registration) : notification
      const options = {
        body,
        silent,
        tag,
        lang: 'id',
        icon: ownFile('logos/icon-192.png'),
        badge: ownFile('logos/badge-96.png'),
        data: { payload },
      }
      await inStatusBar(() => registration.showNotification(title, options))
    },
    async clear() {
      const registration = await currentRegistration()
      if (registration) await closeNotifications(registration)
    },
  }
}

/** `shown` holds what stands in the status bar. */
export function scriptedNotifications() {
  const bar = {
    fails: null as Error | null,
    shown: [] as LocalNotification[],
    async show(notification: LocalNotification) {
      if (bar.fails) throw bar.fails
      bar.shown = [...bar.shown.filter(each => each.id !== notification.id), notification]
    },
    async clear() {
      bar.shown = []
    },
  }
  return bar
}
