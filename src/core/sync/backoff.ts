const LONGEST_PAUSE = 600_000

/** How long automatic runs pause after this many failures in a row, in milliseconds. */
export function syncBackoffDelay(failures: number): number {
  if (failures < 1) return 0
  return Math.min(30_000 * 2 ** Math.min(failures - 1, 4), LONGEST_PAUSE)
}

/**
 * What is left of a pause. If that is more than the longest pause, the clock was ahead when the pause began: it is
 * over.
 */
export function pauseLeft(until: Date | null, now = Date.now()): number {
  const left = (until?.getTime() ?? 0) - now
  return left > 0 && left <= LONGEST_PAUSE ? left : 0
}

/** A last run in the future means that the clock was changed, or is behind the school's. Then a run is due, too. */
export function isRunDue(last: Date | null, interval: number, now = Date.now()): boolean {
  const passed = now - (last?.getTime() ?? Number.NEGATIVE_INFINITY)
  return passed < 0 || passed >= interval
}
