const LONGEST_PAUSE = 600_000

/** How long automatic runs pause after this many failures in a row, in milliseconds. */
export function syncBackoffDelay(failures: number): number {
  if (failures < 1) return 0
  return Math.min(30_000 * 2 ** Math.min(failures - 1, 4), LONGEST_PAUSE)
}

/** What is left of a pause. One that lasts longer than any pause was begun by a clock that was ahead: it is over. */
export function pauseLeft(until: Date | null, now = Date.now()): number {
  const left = (until?.getTime() ?? 0) - now
  return left > 0 && left <= LONGEST_PAUSE ? left : 0
}

/** A last run in the future tells only that the clock was changed, or is slow beside the school's. */
export function isRunDue(last: Date | null, interval: number, now = Date.now()): boolean {
  const passed = now - (last?.getTime() ?? Number.NEGATIVE_INFINITY)
  return passed < 0 || passed >= interval
}
