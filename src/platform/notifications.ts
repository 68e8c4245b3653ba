import { Listeners } from './listeners'
import { activeRegistration, currentRegistration, ownFile } from './own-files'
import { browserPreferences, type Preferences } from './preferences'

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
  /** Taps while the application runs, as the payload texts. */
  onTap(tapped: (payload: string) => void, signal: AbortSignal): void
  /** The payload of the notification that launched the application; given once. */
  takeLaunchPayload(): Promise<string | null>
}

/**
 * A tap's payload waits here until a page takes it. So it is used exactly once, also when the tap reaches a
 * page that is still starting and listens to nothing yet.
 */
const tappedKey = 'notification_tapped'
const tappedMessage = 'notification-tapped'

export function browserNotifications(preferences: Preferences): LocalNotifications {
  const takeTapped = async () => {
    let payload: string | null = null
    await preferences.update(tappedKey, waiting => {
      payload = typeof waiting === 'string' ? waiting : null
      return null
    })
    return payload
  }
  const close = async (which?: GetNotificationOptions) => {
    const registration = await currentRegistration()
    const shown = (await registration?.getNotifications(which)) ?? []
    for (const notification of shown) notification.close()
  }
  return {
    async show(notification) {
      if (Notification.permission !== 'granted') return
      const registration = await activeRegistration()
      if (!registration) throw new Error('No service worker is there to show notifications.')
      const { id, payload, silent, visibility } = notification
      const { title, body } = visibility === 'secret' ? keepSecret(notification, close) : notification
      await registration.showNotification(title, {
        body,
        silent,
        tag: String(id),
        lang: 'id',
        icon: ownFile('icons/icon-192.png'),
        badge: ownFile('icons/badge-96.png'),
        data: { payload },
      })
    },
    clear: () => close(),
    onTap: (tapped, signal) =>
      navigator.serviceWorker?.addEventListener(
        'message',
        async ({ data }) => {
          if (data?.type !== tappedMessage) return
          const payload = await takeTapped()
          if (payload !== null) tapped(payload)
        },
        { signal },
      ),
    takeLaunchPayload: takeTapped,
  }
}

/**
 * A browser cannot keep one notification off the lock screen. So its text is shown only while somebody looks at
 * the application, and leaves the status bar together with them.
 */
function keepSecret(
  { id, title, body }: LocalNotification,
  close: (which: GetNotificationOptions) => Promise<void>,
): Pick<LocalNotification, 'title' | 'body'> {
  if (globalThis.document?.visibilityState !== 'visible')
    return { title: 'Corvanta', body: 'Ada pemberitahuan baru.' }
  document.addEventListener('visibilitychange', () => void close({ tag: String(id) }), { once: true })
  return { title, body }
}

/** The service worker's side: a tap brings the application to the front, or opens it. */
export function installNotificationTaps(worker: ServiceWorkerGlobalScope): void {
  worker.addEventListener('notificationclick', event => {
    event.notification.close()
    event.waitUntil(bringToFront(worker, event.notification.data?.payload ?? ''))
  })
}

async function bringToFront({ clients, registration }: ServiceWorkerGlobalScope, payload: string) {
  await browserPreferences().set(tappedKey, payload)
  // The page used last comes first.
  const [page] = await clients.matchAll({ type: 'window', includeUncontrolled: true })
  if (!page) return clients.openWindow(registration.scope)
  page.postMessage({ type: tappedMessage })
  return page.focus()
}

/** `shown` holds what stands in the status bar; `tap` opens one of them, or a payload given as text. */
export function scriptedNotifications(launchPayload: string | null = null) {
  const taps = new Listeners<[payload: string]>()
  const bar = {
    launchPayload,
    fails: null as Error | null,
    shown: [] as LocalNotification[],
    tap(notification: LocalNotification | string) {
      if (typeof notification === 'string') return taps.tell(notification)
      bar.shown = bar.shown.filter(each => each !== notification)
      taps.tell(notification.payload)
    },
    async show(notification: LocalNotification) {
      if (bar.fails) throw bar.fails
      bar.shown = [...bar.shown.filter(each => each.id !== notification.id), notification]
    },
    async clear() {
      bar.shown = []
    },
    onTap: (tapped: (payload: string) => void, signal: AbortSignal) => taps.add(tapped, signal),
    async takeLaunchPayload() {
      const payload = bar.launchPayload
      bar.launchPayload = null
      return payload
    },
  }
  return bar
}
