import type { UserModel } from '@/core/session/user'

export interface AuthState {
  /** None means signed out. */
  readonly user: UserModel | null
  /** A sign-in, a restore or a role switch is running. */
  readonly isLoading: boolean
  /** Why the last sign-in or role switch failed. */
  readonly errorMessage: string | null
}

export const signedOut: AuthState = { user: null, isLoading: false, errorMessage: null }

/** A change that names no message clears the last one. A copy cannot clear the user: that is `signedOut`. */
export function copyAuthState(
  state: AuthState,
  change: { user?: UserModel; isLoading?: boolean; errorMessage?: string },
): AuthState {
  return { ...state, errorMessage: null, ...change }
}
