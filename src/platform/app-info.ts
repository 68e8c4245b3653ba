import { currentRegistration } from './own-files'

export interface AppInfo {
  installed(): Promise<{ version: string; buildNumber: string }>
  /** Looks for a newer version of the page's own files and fetches it; "none" also without a network. */
  fetchUpdate(): Promise<'ready' | 'none'>
  /**
   * Starts the newer version that is ready and reloads the page. If `tooLate` has aborted by then, the page is left
   * alone.
   */
  startUpdate(tooLate?: AbortSignal): Promise<void>
}

export function browserAppInfo(): AppInfo {
  const workers = globalThis.navigator?.serviceWorker
  const workerAtStart = workers?.controller
  /** Another tab may have started the newer version already: then only this page is old. */
  const isReplaced = () => !!workerAtStart && workers?.controller !== workerAtStart
  return {
    installed: async () => ({ version: __APP_VERSION__, buildNumber: __APP_BUILD__ }),
    async fetchUpdate() {
      const registration = await currentRegistration()
      if (!registration?.active) return 'none'
      await registration.update().catch(() => {})
      if (registration.installing) await nextState(registration.installing)
      return registration.waiting || isReplaced() ? 'ready' : 'none'
    },
    async startUpdate(tooLate) {
      const waiting = (await currentRegistration())?.waiting
      waiting?.postMessage({ type: 'SKIP_WAITING' })
      while (waiting && !['activated', 'redundant'].includes(waiting.state)) await nextState(waiting)
      if (tooLate?.aborted) return
      if (waiting?.state === 'activated' || isReplaced()) location.reload()
    },
  }
}

const nextState = (worker: ServiceWorker) =>
  new Promise(resolve => worker.addEventListener('statechange', resolve, { once: true }))

export function scriptedAppInfo(version = '1.0.5', buildNumber = '30') {
  const app = {
    version,
    buildNumber,
    hasUpdate: false,
    starts: 0,
    installed: async () => ({ version: app.version, buildNumber: app.buildNumber }),
    fetchUpdate: async () => (app.hasUpdate ? ('ready' as const) : ('none' as const)),
    async startUpdate() {
      app.starts += 1
    },
  }
  return app
}
