import { deviceStore, watchEntry } from './device-store'
import { Listeners } from './listeners'

export type PreferenceValue = string | number | boolean

/**
 * Preferences that outlast a sign-out, by the beginnings of their keys. All others count as the person's and are
 * deleted, because tablets are shared. Give a key that is to stay the type `KeptKey`.
 */
const kept = [
  'theme_mode_pref',
  'absensi_sound_',
  'data_saver_',
  'notif_setting_',
  'biometric_credential_id',
  // The school's limit, and whose seconds the device has counted.
  'screen_time_',
  // A guard who signs in again goes on with the same plan.
  'patrol_sop_snapshot_',
  // Which of the unsent records go up last: they still wait after a sign-out.
  'upload_last_',
  // Another tab or the service worker may hold this lock.
  'global_sync_lock',
  // Tells why the session ended.
  'session_refused',
  // Kept until the cashier has read how the payment ended.
  'pos_payment_under_way_',
] as const

export type KeptKey = `${(typeof kept)[number]}${string}`
export const isKeptKey = (key: string): key is KeptKey => kept.some(beginning => key.startsWith(beginning))

/** Kept in IndexedDB, so that the service worker reads the same ones. */
export interface Preferences {
  /** None when the key is absent or holds a value of another kind. */
  text(key: string): Promise<string | null>
  flag(key: string): Promise<boolean | null>
  number(key: string): Promise<number | null>
  set(key: string, value: PreferenceValue): Promise<void>
  /** Writes all entries or none. */
  setAll(entries: Readonly<Record<string, PreferenceValue>>): Promise<void>
  remove(...keys: string[]): Promise<void>
  keys(): Promise<string[]>
  /** Reads, decides and writes in one step that no other tab can interrupt; null removes the key. */
  update(
    key: string,
    change: (old: PreferenceValue | null) => PreferenceValue | null,
  ): Promise<PreferenceValue | null>
  /** Hears changes of every tab and of the service worker. */
  watch(key: string, changed: () => void, signal: AbortSignal): void
}

export function browserPreferences(): Preferences {
  const table = deviceStore.preferences
  return {
    text: async key => textOrNone(await table.get(key)),
    flag: async key => flagOrNone(await table.get(key)),
    number: async key => numberOrNone(await table.get(key)),
    set: async (key, value) => void (await table.put(value, key)),
    setAll: entries =>
      deviceStore.transaction('rw', table, async () => {
        await table.bulkPut(Object.values(entries), Object.keys(entries))
      }),
    remove: (...keys) => table.bulkDelete(keys),
    keys: () => table.toCollection().primaryKeys(),
    update: (key, change) =>
      deviceStore.transaction('rw', table, async () => {
        const next = change((await table.get(key)) ?? null)
        if (next === null) await table.delete(key)
        else await table.put(next, key)
        return next
      }),
    watch: (key, changed, signal) => watchEntry(table, key, changed, signal),
  }
}

const textOrNone = (value: unknown) => (typeof value === 'string' ? value : null)
const flagOrNone = (value: unknown) => (typeof value === 'boolean' ? value : null)
const numberOrNone = (value: unknown) => (typeof value === 'number' ? value : null)

/** Holds its `entries` in memory; give one double to two platforms and they are two tabs of one device. */
export function scriptedPreferences(initial: Readonly<Record<string, PreferenceValue>> = {}) {
  const entries = new Map<string, PreferenceValue>(Object.entries(initial))
  const listeners = new Listeners<[changedKey: string]>()
  const write = (key: string, value: PreferenceValue | null) => {
    if (value === null) entries.delete(key)
    else entries.set(key, value)
    listeners.tell(key)
  }
  const preferences: Preferences = {
    text: async key => textOrNone(entries.get(key)),
    flag: async key => flagOrNone(entries.get(key)),
    number: async key => numberOrNone(entries.get(key)),
    set: async (key, value) => write(key, value),
    setAll: async all => {
      for (const [key, value] of Object.entries(all)) entries.set(key, value)
      for (const key of Object.keys(all)) listeners.tell(key)
    },
    remove: async (...keys) => {
      for (const key of keys) write(key, null)
    },
    keys: async () => [...entries.keys()],
    update: async (key, change) => {
      const next = change(entries.get(key) ?? null)
      write(key, next)
      return next
    },
    watch: (key, changed, signal) =>
      listeners.add(changedKey => {
        if (changedKey === key) changed()
      }, signal),
  }
  return { ...preferences, entries }
}
