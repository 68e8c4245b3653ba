import type { Host } from './host'
import type { Lifecycle } from './lifecycle'
import type { KeptKey, Preferences } from './preferences'

export interface CountedShift {
  readonly userId: string
  /** The empty text for a shift without a schedule. */
  readonly scheduleId: string
  /** If false, the last count continues. */
  readonly resetCounter: boolean
}

/** Counts the seconds in which the device is used. Null where the device gives no answer. */
export interface ScreenTimeCounter {
  start(shift: CountedShift): Promise<void>
  /** Gives what was counted. */
  stop(): Promise<number | null>
  seconds(): Promise<number | null>
  /** The last count that was stored, also when the system has stopped the counter. */
  storedSeconds(): Promise<number | null>
  isRunning(): Promise<boolean>
  isDeviceInteractive(): Promise<boolean>
  /** Call it when the application comes back to a counter that went on without it. */
  refreshAnchor(): Promise<void>
}

/** An Android host counts in all applications; without one, the time counts in which this one is in sight. */
export const deviceScreenTime = (
  host: Host,
  lifecycle: Lifecycle,
  preferences: Preferences,
): ScreenTimeCounter => (host.isPresent ? hostScreenTime(host) : browserScreenTime(lifecycle, preferences))

function hostScreenTime(host: Pick<Host, 'invoke'>): ScreenTimeCounter {
  const invokeScreenTimeHost = async (method: string, args?: Readonly<Record<string, unknown>>) => {
    try {
      return await host.invoke('com.example.ordana_mobile/screen_time', method, args)
    } catch (error) {
      console.warn(`⚠️ [ScreenTime] Gagal memanggil native channel ${method}: ${error}`)
      return null
    }
  }
  const seconds = async (method: string) => {
    const answer = await invokeScreenTimeHost(method)
    return Number.isInteger(answer) ? (answer as number) : null
  }
  return {
    start: async shift => void (await invokeScreenTimeHost('startScreenTimeService', { ...shift })),
    stop: () => seconds('stopScreenTimeService'),
    seconds: () => seconds('getScreenTime'),
    storedSeconds: () => seconds('getStoredScreenTime'),
    isRunning: async () => (await invokeScreenTimeHost('isServiceRunning')) === true,
    isDeviceInteractive: async () => (await invokeScreenTimeHost('isDeviceInteractive')) === true,
    refreshAnchor: async () => void (await invokeScreenTimeHost('refreshScreenTimeAnchor')),
  }
}

const KEPT: KeptKey = 'screen_time_counter'
/** The page counts every few seconds. After a longer pause it has slept, and only this much is added. */
const LONGEST_PAUSE_MS = 60_000

interface Kept {
  readonly milliseconds: number
  readonly isRunning: boolean
  /** Shared by all tabs, so that no second counts twice. */
  readonly countedUntil: number
}

const nothing: Kept = { milliseconds: 0, isRunning: false, countedUntil: 0 }

export function browserScreenTime(
  lifecycle: Lifecycle,
  preferences: Preferences,
  now = () => Date.now(),
): ScreenTimeCounter {
  let inSightSince = now()
  const isInSight = () => lifecycle.current === 'resumed'

  /** Adds what has passed in sight since the last look. */
  const count = (change: (kept: Kept) => Kept = kept => kept, wasInSight = isInSight()) =>
    preferences
      .update(KEPT, old => {
        const kept: Kept = typeof old === 'string' ? JSON.parse(old) : nothing
        const passed = now() - Math.max(inSightSince, kept.countedUntil)
        const counts = kept.isRunning && wasInSight && passed > 0
        const milliseconds = kept.milliseconds + (counts ? Math.min(passed, LONGEST_PAUSE_MS) : 0)
        return JSON.stringify(change({ ...kept, milliseconds, countedUntil: now() }))
      })
      .then(kept => JSON.parse(kept as string) as Kept)
  const secondsOf = ({ milliseconds }: Kept) => Math.floor(milliseconds / 1000)

  lifecycle.watch(state => {
    if (state === 'resumed') inSightSince = now()
    else void count(undefined, true)
  }, new AbortController().signal)

  return {
    start: async ({ resetCounter }) =>
      void (await count(kept => ({
        ...kept,
        isRunning: true,
        milliseconds: resetCounter ? 0 : kept.milliseconds,
      }))),
    stop: async () => secondsOf(await count(kept => ({ ...kept, isRunning: false }))),
    seconds: async () => secondsOf(await count()),
    storedSeconds: async () => secondsOf(await count()),
    isRunning: async () => (await count()).isRunning,
    isDeviceInteractive: async () => isInSight(),
    refreshAnchor: async () => {},
  }
}

/** Counts what its test says: `device.screenTime.counted = 60`. */
export function scriptedScreenTime() {
  const counter = {
    counted: 0,
    isOn: false,
    isInteractive: true,
    started: [] as CountedShift[],
    async start(shift: CountedShift) {
      counter.started.push(shift)
      counter.isOn = true
      if (shift.resetCounter) counter.counted = 0
    },
    async stop() {
      counter.isOn = false
      return counter.counted
    },
    seconds: async () => counter.counted,
    storedSeconds: async () => counter.counted,
    isRunning: async () => counter.isOn,
    isDeviceInteractive: async () => counter.isInteractive,
    refreshAnchor: async () => {},
  }
  return counter
}
