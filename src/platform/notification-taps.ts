import { Listeners } from './listeners'
import { browserPreferences, type Preferences } from './preferences'

export interface NotificationTaps {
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

export function browserNotificationTaps(preferences: Preferences): NotificationTaps {
  const takeTapped = async () => {
    let payload: string | null = null
    await preferences.update(tappedKey, waiting => {
      payload = typeof waiting === 'string' ? waiting : null
      return null
    })
    return payload
  }
  return {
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

/** `tap` opens a notification by its payload. */
export function scriptedNotificationTaps(launchPayload: string | null = null) {
  const listeners = new Listeners<[payload: string]>()
  const taps = {
    launchPayload,
    tap: (payload: string) => listeners.tell(payload),
    onTap: (tapped: (payload: string) => void, signal: AbortSignal) => listeners.add(tapped, signal),
    async takeLaunchPayload() {
      const payload = taps.launchPayload
      taps.launchPayload = null
      return payload
    },
  }
  return taps
}
