import type { LocalNotification } from './notifications'

const unseenMessage = 'notification-unseen'

/**
 * A browser cannot keep one notification off the lock screen. So its text is shown only while somebody looks at
 * the application, and leaves the status bar together with them. The service worker takes it away: a page that
 * is closed or loaded anew does not live to do it.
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

/** The service worker's side. */
export function installNotificationSecrecy(worker: ServiceWorkerGlobalScope): void {
  worker.addEventListener('message', event => {
    if (event.data?.type === unseenMessage) event.waitUntil(close(worker, event.data.tag))
  })
}

async function close({ registration }: ServiceWorkerGlobalScope, tag: string): Promise<void> {
  for (const notification of await registration.getNotifications({ tag })) notification.close()
}
