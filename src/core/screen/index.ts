import { platformProvider } from '../device'
import { type Container, provider } from '../state'
import { SecureScreen } from './secure-screen'
import { WakelockManager } from './wakelock-manager'

export type { SecureScreen, WakelockManager }

const secureScreenProvider = provider(watch => new SecureScreen(watch(platformProvider).host))
export const wakelockManagerProvider = provider(watch => new WakelockManager(watch(platformProvider).screen))

/** For screens that handle credentials; ends with the signal. */
export function secureScreenWhile(container: Container, open: AbortSignal): void {
  const secureScreen = container.get(secureScreenProvider)
  void secureScreen.enableSecureScreen()
  open.addEventListener('abort', () => void secureScreen.disableSecureScreen())
}

/** For desks at which people queue; ends with the signal. */
export function alwaysOnScreenWhile(container: Container, open: AbortSignal): void {
  const wakelock = container.get(wakelockManagerProvider)
  void wakelock.acquireAlwaysOnScreen()
  container.get(platformProvider).lifecycle.watch(state => {
    void (state === 'paused' ? wakelock.suspendWakelockInBackground() : wakelock.restoreWakelockOnResume())
  }, open)
  open.addEventListener('abort', () => void wakelock.releaseAlwaysOnScreen())
}
