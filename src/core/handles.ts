import type { JsonMap } from './json'
import type { Container } from './state'

interface Handles {
  globalContainer: Container | null
  notificationTapRouter: ((payload: JsonMap) => void) | null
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
