import type { SchoolApi } from '@/core/api/contract'
import { provider } from '@/core/state'

/** Tells the school where this device receives its push messages; does nothing where push is off. */
export type RegisterFcmToken = (api: SchoolApi) => Promise<void>

export const registerFcmTokenProvider = provider<RegisterFcmToken>(() => async () => {})
