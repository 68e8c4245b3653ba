import { provider } from '@/core/state'

/** Looks for a newer version and answers the person itself; the application puts its updates here. */
export const updateCheckProvider = provider<() => Promise<void>>(() => async () => {})
