import type { Preferences } from '@/platform/preferences'
import type { SyncState } from './contract'
import type { Reader } from './watermark'

/** The activities' name among the modules. The download does not bring them: they have a request of their own. */
export const ACTIVITIES = 'kegiatan'

/**
 * Whether an empty list may say that there is nothing. It may once all `modules` that fill it have arrived. Before the
 * first try they count as "coming".
 */
export function arrivalOf(
  { missing, isSyncing, hasTried }: Pick<SyncState, 'missing' | 'isSyncing' | 'hasTried'>,
  modules: readonly string[],
): 'arrived' | 'coming' | 'failed' {
  if (modules.every(module => missing?.includes(module) === false)) return 'arrived'
  return isSyncing || !hasTried ? 'coming' : 'failed'
}

/**
 * The modules that have never arrived for this person in this role. Null when nothing has, or only with another version
 * of the application, which may have left some of it out.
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
