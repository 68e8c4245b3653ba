import type { JsonMap } from './json'
import type { Container } from './state'

interface Handles {
  globalContainer: Container | null
  notificationTapRouter: ((payload: JsonMap) => void) | null
  /** Looks for a newer version of the application; silently unless somebody asked for it. */
  updateCheckCallback: ((how?: { manual: boolean; throttled: boolean }) => Promise<void>) | null
}

/**
 * Lets code outside the screens, above all notification handlers, reach the running application. Start-up sets the
 * handles once; in the service worker they stay empty.
 */
export const handles: Handles = {
  globalContainer: null,
  notificationTapRouter: null,
  updateCheckCallback: null,
}
