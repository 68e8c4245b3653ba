export interface Vibration {
  vibrate(pattern: number | number[]): void
  /** A tap that is felt rather than seen. */
  tap(): void
}

export function browserVibration(): Vibration {
  const vibrate = (pattern: number | number[]) => void navigator.vibrate?.(pattern)
  return { vibrate, tap: () => vibrate(12) }
}

/** `patterns` holds what was felt; a tap is "tap". */
export function scriptedVibration() {
  const patterns: (number | number[] | 'tap')[] = []
  return {
    patterns,
    vibrate: (pattern: number | number[]) => void patterns.push(pattern),
    tap: () => void patterns.push('tap'),
  }
}
