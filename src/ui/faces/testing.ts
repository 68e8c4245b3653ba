import { vi } from 'vitest'

const STEP_MS = 10

/**
 * Lets time pass as fast as the machine can work, so that a test waits for seconds of the scanner's time, and not for
 * its own. A busy machine changes nothing. Returns what stops it.
 */
export function startFastClock(): () => void {
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  })
  let isRunning = true
  const run = async () => {
    while (isRunning) {
      // The database and pictures need no timer, but several turns of the event loop.
      for (let turn = 0; turn < 20; turn++) await new Promise(setImmediate)
      if (isRunning) await vi.advanceTimersByTimeAsync(STEP_MS)
    }
  }
  void run()
  return () => {
    isRunning = false
    vi.useRealTimers()
  }
}

/** Waits on the fast clock until `check` no longer throws; after `ms` it throws what `check` has thrown last. */
export async function until<T>(check: () => T | Promise<T>, ms = 15_000): Promise<T> {
  const end = Date.now() + ms
  for (;;) {
    try {
      return await check()
    } catch (error) {
      if (Date.now() >= end) throw error
    }
    await new Promise(resolve => setTimeout(resolve, STEP_MS))
  }
}
