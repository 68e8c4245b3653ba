import { localDataServiceProvider } from '@/core/database'
import { platformProvider } from '@/core/device'
import { handles } from '@/core/handles'
import { startWithUser } from '@/core/session/auth'
import { loadStoredUser } from '@/core/session/stored-user'
import { scanFeedbackServiceProvider } from '@/core/sounds'
import { type Container, createContainer } from '@/core/state'
import { syncPortsProvider } from '@/core/sync/ports'
import { checkAndPrompt } from '@/features/updates'
import { browserPlatform, type Platform } from '@/platform'
import { routeTableProvider } from '@/ui/pages'
import { routeNotificationPayload } from './notification-taps'
import { appRoutes } from './route-guard'

export interface Started {
  readonly container: Container
  /** Why the application cannot work on this device; none when it can. */
  readonly initError: string | null
}

/** Waits only for what the first picture needs: the local database and the stored session. */
export async function start(platform: Platform = browserPlatform()): Promise<Started> {
  // The user is an override of the container that they live in, so they are read before it is made.
  const preloadedUser = await loadStoredUser(platform)
  const container = createContainer(
    platformProvider.overrideWith(() => platform),
    startWithUser(preloadedUser),
    routeTableProvider.overrideWith((_watch, own) => appRoutes(own)),
    syncPortsProvider.overrideWith((_watch, own) => ({
      playNotificationSound: async () => own.get(scanFeedbackServiceProvider).playNotificationSound(),
      clearFaceTemplates: () => {},
    })),
  )
  let initError: string | null = null
  try {
    await container.get(localDataServiceProvider).openLocalDatabase()
  } catch (error) {
    console.error(`Initialization error: ${error}`, error)
    initError = error instanceof Error ? error.message : String(error)
  }
  handles.globalContainer = container
  handles.notificationTapRouter = payload => routeNotificationPayload(container, payload)
  handles.updateCheckCallback = () => void checkAndPrompt(container, { manual: false, throttled: false })
  return { container, initError }
}
