/**
 * What a list or a page knows of something that is read: on this device or at the school. What was read last
 * stays while it is read anew, and when that fails. `ListContent` shows it.
 */
export interface Shown<T> {
  /** Null until it was read once. */
  readonly value: T | null
  readonly isLoading: boolean
  /** Whether the last attempt failed, or the reason as a sentence. */
  readonly failure: string | boolean
  /** Whether the last failure was for want of a network. */
  readonly isOffline?: boolean
}

export const notYetShown = { value: null, isLoading: true, failure: false } as const
