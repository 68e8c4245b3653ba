import type { Owner } from '@/core/session/owner'
import type { Preferences } from '@/platform/preferences'
import type { SyncState } from './contract'

/** The activities come by a request of their own; beside the school's modules they go by this name. */
export const ACTIVITIES = 'kegiatan'

/**
 * What an empty list may say about the modules that fill it: before each has arrived once, nobody knows that there
 * is nothing. On the way is also what nobody has asked for yet.
 */
export function arrivalOf(
  { missing, isSyncing, hasTried }: Pick<SyncState, 'missing' | 'isSyncing' | 'hasTried'>,
  modules: readonly string[],
): 'arrived' | 'coming' | 'failed' {
  if (modules.every(module => missing?.includes(module) === false)) return 'arrived'
  return isSyncing || !hasTried ? 'coming' : 'failed'
}

/** Null when this person, in this role, has never received anything on this device. */
export async function readMissing(preferences: Preferences, owner: Owner): Promise<string[] | null> {
  const stored = await preferences.text(keyOf(owner))
  return stored === null ? null : stored.split(',').filter(Boolean)
}

/** A module that has arrived once is never missing again: what it brought stays. */
export async function noteArrival(
  preferences: Preferences,
  owner: Owner,
  pendingModules: readonly string[],
): Promise<string[]> {
  const before = await readMissing(preferences, owner)
  const missing = pendingModules.filter(module => before?.includes(module) ?? true)
  await preferences.set(keyOf(owner), missing.join(','))
  return missing
}

const keyOf = ({ userId, role }: Owner) => `sync_missing_${role}_${userId}`
