/** How long automatic runs pause after this many failures in a row, in milliseconds. */
export function syncBackoffDelay(failures: number): number {
  if (failures < 1) return 0
  return Math.min(30_000 * 2 ** Math.min(failures - 1, 4), 600_000)
}
