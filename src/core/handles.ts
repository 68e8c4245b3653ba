import type { Container } from './state'

export type NotificationPayload = Readonly<Record<string, unknown>>

interface Handles {
  globalContainer: Container | null
  notificationTapRouter: ((payload: NotificationPayload) => void) | null
  /** Looks for a newer version of the application; silently unless somebody asked for it. */
  updateCheckCallback: ((how?: { manual: boolean; throttled: boolean }) => Promise<void>) | null
}

/**
 * The way to the running application for code that nobody draws: notification handlers above all.
 * Start-up sets them once; in the service worker they stay empty.
 */
export const handles: Handles = {
  globalContainer: null,
  notificationTapRouter: null,
  updateCheckCallback: null,
}
