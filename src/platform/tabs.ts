import { Listeners } from './listeners'

/** What pages and the service worker of one device share. */
export interface Tabs {
  /** Runs alone among all tabs and the worker; with `ifFree` gives undefined at once when somebody holds it. */
  withLock<T>(
    name: string,
    work: () => Promise<T>,
    options?: { ifFree?: boolean; signal?: AbortSignal },
  ): Promise<T | undefined>
  isLocked(name: string): Promise<boolean>
  tell(topic: string, message: unknown): void
  /** Hears what the other contexts tell, never its own words. */
  listen(topic: string, heard: (message: unknown) => void, signal: AbortSignal): void
}

interface Told {
  topic: string
  message: unknown
}

// A channel never hears what was said through itself, so that each context needs exactly one.
let channel: BroadcastChannel | undefined
const sharedChannel = () => {
  channel ??= new BroadcastChannel('ordana_tabs')
  return channel
}

export function browserTabs(): Tabs {
  return {
    async withLock(name, work, { ifFree = false, signal } = {}) {
      signal?.throwIfAborted()
      // The browser refuses a signal beside `ifAvailable`, which does not wait anyway.
      const options = ifFree ? { ifAvailable: true } : { signal }
      return navigator.locks.request(name, options, lock => (lock ? work() : undefined))
    },
    async isLocked(name) {
      const { held = [] } = await navigator.locks.query()
      return held.some(lock => lock.name === name)
    },
    tell: (topic, message) => sharedChannel().postMessage({ topic, message } satisfies Told),
    listen(topic, heard, signal) {
      const hear = ({ data }: MessageEvent<Told>) => {
        if (data.topic === topic) heard(data.message)
      }
      sharedChannel().addEventListener('message', hear, { signal })
    },
  }
}

class SharedDevice {
  readonly told = new Listeners<[from: object, told: Told]>()
  readonly queues = new Map<string, Promise<unknown>>()
}

/** One tab; `another()` opens a second one on the same device. */
export function scriptedTabs(device = new SharedDevice()) {
  const self = {}
  return {
    another: () => scriptedTabs(device),
    async withLock<T>(
      name: string,
      work: () => Promise<T>,
      { ifFree = false, signal }: { ifFree?: boolean; signal?: AbortSignal } = {},
    ): Promise<T | undefined> {
      signal?.throwIfAborted()
      const before = device.queues.get(name)
      if (ifFree && before) return undefined
      const run = (async () => {
        if (before) await before
        signal?.throwIfAborted()
        return work()
      })()
      const settled = run.then(
        () => {},
        () => {},
      )
      device.queues.set(name, settled)
      try {
        return await run
      } finally {
        if (device.queues.get(name) === settled) device.queues.delete(name)
      }
    },
    isLocked: async (name: string) => device.queues.has(name),
    tell: (topic: string, message: unknown) => device.told.tell(self, { topic, message }),
    listen(topic: string, heard: (message: unknown) => void, signal: AbortSignal) {
      device.told.add((from, told) => {
        if (from !== self && told.topic === topic) heard(told.message)
      }, signal)
    },
  }
}
