import type { LocalNotification } from './notifications'

const unseenMessage = 'notification-unseen'

/**
 * A browser cannot keep a single notification off the lock screen. So its text is shown only while the application
 * is in sight, and removed when it no longer is. The service worker removes it, because a page that is closing may
 * not get to it.
 */
export function secretText(
  { title, body }: LocalNotification,
  tag: string,
  registration: ServiceWorkerRegistration,
): Pick<LocalNotification, 'title' | 'body'> {
  if (globalThis.document?.visibilityState !== 'visible')
    return { title: 'Corvanta', body: 'Ada pemberitahuan baru.' }
  const tell = () => registration.active?.postMessage({ type: unseenMessage, tag })
  document.addEventListener('visibilitychange', tell, { once: true })
  return { title, body }
}

/** One call at a time: Chromium loses a notification that is being shown while another call lists them all. */
export const inStatusBar = <T>(act: () => Promise<T>): Promise<T> =>
  navigator.locks.request('status-bar', act)

/** The service worker's side. */
export function installNotificationSecrecy(worker: ServiceWorkerGlobalScope): void {
  worker.addEventListener('message', event => {
    const { type, tag } = event.data ?? {}
    if (type === unseenMessage) event.waitUntil(closeNotifications(worker.registration, { tag }))
  })
}

export const closeNotifications = (registration: ServiceWorkerRegistration, which?: GetNotificationOptions) =>
  inStatusBar(async () => {
    for (const notification of await registration.getNotifications(which)) notification.close()
  })
