import type { JsonMap } from '@/core/json'
import { provider } from '@/core/state'

export interface OnlineFaceAnswer {
  readonly success: boolean
  readonly isMatch: boolean
  /** From 0 to 100. */
  readonly similarity: number
  readonly message?: string | null
  /** The student, as the school tells of one. */
  readonly candidate?: JsonMap | null
}

/** The school's face service, and the breaker that leaves it out for a while after failures. */
export interface OnlineFaces {
  verifyFaceOnline(photoBase64: string): Promise<OnlineFaceAnswer>
  isOnlineBreakerOpen(): boolean
  recordOnlineFailure(): void
  resetOnlineBreaker(): void
}

/** None: this device decides alone, as without a network. */
export const onlineFacesProvider = provider<OnlineFaces | null>(() => null)
