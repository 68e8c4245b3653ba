import type { Preferences } from '@/platform/preferences'
import type { SyncState } from './contract'
import type { Reader } from './watermark'

/** The name of the activities among the modules. They are not one of the school's, but come by their own request. */
export const ACTIVITIES = 'kegiatan'

/**
 * What an empty list may say: that there is nothing is known only after all `modules` that fill it have arrived once.
 * Before the first try they count as "coming".
 */
export function arrivalOf(
  { missing, isSyncing, hasTried }: Pick<SyncState, 'missing' | 'isSyncing' | 'hasTried'>,
  modules: readonly string[],
): 'arrived' | 'coming' | 'failed' {
  if (modules.every(module => missing?.includes(module) === false)) return 'arrived'
  return isSyncing || !hasTried ? 'coming' : 'failed'
}

/**
 * Null when this person, in this role, has never received anything on this device, or only with a version that may have
 * skipped some of it.
 */
export async function readMissing(preferences: Preferences, reader: Reader): Promise<string[] | null> {
  const [contentsName, ...missing] = (await preferences.text(keyOf(reader)))?.split(',') ?? []
  return contentsName === reader.contentsName ? missing : null
}

/** A module that has arrived once is never missing again: what it brought stays. */
export async function noteArrival(
  preferences: Preferences,
  reader: Reader,
  pendingModules: readonly string[],
): Promise<string[]> {
  const before = await readMissing(preferences, reader)
  const missing = pendingModules.filter(module => before?.includes(module) ?? true)
  await preferences.set(keyOf(reader), [reader.contentsName, ...missing].join(','))
  return missing
}

const keyOf = ({ userId, role }: Reader) => `sync_missing_${role}_${userId}`
