import { activeRegistration, currentRegistration } from './own-files'

/** None of these ever rejects: a browser that refuses leaves the work to the open page. */
export interface BackgroundTasks {
  registerPeriodic(tag: string, minIntervalMs: number): Promise<void>
  /** Wakes the service worker once, as soon as there is a network. */
  requestOnce(tag: string): Promise<void>
  cancelAll(): Promise<void>
}

/** What Chromium's registration has beyond the types that TypeScript knows. */
interface SyncRegistration {
  sync?: { register(tag: string): Promise<void> }
  periodicSync?: {
    register(tag: string, options: { minInterval: number }): Promise<void>
    unregister(tag: string): Promise<void>
    getTags(): Promise<string[]>
  }
}

export function browserBackgroundTasks(): BackgroundTasks {
  return {
    registerPeriodic: (tag, minInterval) =>
      quietly(async () => {
        const { periodicSync } = ((await activeRegistration()) ?? {}) as SyncRegistration
        await periodicSync?.register(tag, { minInterval })
      }),
    requestOnce: tag =>
      quietly(async () => {
        const { sync } = ((await activeRegistration()) ?? {}) as SyncRegistration
        await sync?.register(tag)
      }),
    cancelAll: () =>
      quietly(async () => {
        const { periodicSync } = ((await currentRegistration()) ?? {}) as SyncRegistration
        for (const tag of (await periodicSync?.getTags()) ?? []) await periodicSync?.unregister(tag)
      }),
  }
}

const quietly = (work: () => Promise<void>) => work().catch(() => {})

export function scriptedBackgroundTasks() {
  const tasks = {
    periodic: new Map<string, number>(),
    requested: [] as string[],
    async registerPeriodic(tag: string, minIntervalMs: number) {
      tasks.periodic.set(tag, minIntervalMs)
    },
    async requestOnce(tag: string) {
      tasks.requested.push(tag)
    },
    async cancelAll() {
      tasks.periodic.clear()
    },
  }
  return tasks
}
