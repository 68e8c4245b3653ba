import type { Collection, Stored } from '@/core/database'

export interface Row {
  id?: number
}

/** What a download does to one collection. */
export interface Change<T> {
  /** Delete everything that is stored first. `put` also holds the stored records that stay. */
  readonly clear: boolean
  readonly remove: readonly number[]
  readonly put: readonly T[]
}

export interface RenewRules<T extends Row> {
  /** The list is the whole collection: what it does not name is deleted. */
  readonly replace: boolean
  /** Such a record stays even if the list does not name it, and no other record with its number or code replaces it. */
  readonly keeps?: (stored: Stored<T>) => boolean
  /** Such a record is deleted, unless `keeps` holds it, even if the list is not the whole collection. */
  readonly ends?: (stored: Stored<T>) => boolean
  /** Copies into `record` what only this device knows; `stored` is the same record. */
  readonly inherit?: (record: T, stored: Stored<T>) => void
  readonly log: (line: string) => void
}

type Key<T> = (record: T) => string | null

/**
 * Finds for each record the stored one that it renews: by the first key, then by the next one among those
 * that no record has claimed. Null and "" find nothing.
 */
export function matchStored<T extends object, S extends T>(
  records: readonly T[],
  stored: readonly S[],
  keys: readonly Key<T>[],
  mayClaim: (stored: S) => boolean = () => true,
): Map<T, S> {
  const matches = new Map<T, S>()
  const claimed = new Set<S>()
  keys.forEach((key, position) => {
    const free = stored.filter(each => !claimed.has(each) && (position === 0 || mayClaim(each)))
    const byKey = new Map(free.map(each => [key(each), each]))
    for (const record of records) {
      if (matches.has(record)) continue
      const value = key(record)
      const match = value ? byKey.get(value) : undefined
      if (!match || claimed.has(match)) continue
      matches.set(record, match)
      claimed.add(match)
    }
  })
  return matches
}

/**
 * Decides what a downloaded list does to the stored records of its collection. It changes the downloaded records: they
 * get the `id` of what they renew.
 */
export function renew<T extends Row>(
  { name, unique }: Collection<T>['model'],
  downloaded: readonly T[],
  stored: readonly Stored<T>[],
  { replace, keeps = () => false, ends = () => false, inherit, log }: RenewRules<T>,
): Change<T> {
  const [key, ...codes] = unique.map(field => textAt<T>(field)) as [Key<T>, ...Key<T>[]]
  const records = lastOfEach(downloaded, key)
  const matches = matchStored(records, stored, [key, ...codes], each => !keeps(each))
  for (const [record, old] of matches) {
    if (inherit && key(old) === key(record)) inherit(record, old)
    if (!replace) record.id = old.id
  }

  const renewed = new Set(matches.values())
  const others = stored.filter(each => !renewed.has(each))
  const remaining = others.filter(each => keeps(each) || !(replace || ends(each)))
  const emptied = new Set<T>()
  for (const field of unique.slice(1)) {
    const code = textAt<T>(field)
    const holders = new Map<string, T>()
    // If several records claim a code, the last one keeps it.
    for (const record of [...remaining, ...records]) {
      const value = code(record)
      if (!value) continue
      const earlier = holders.get(value)
      if (earlier) {
        log(`⚠️ [SYNC] ${name} ${key(earlier)} kehilangan ${field} "${value}": dipakai ${key(record)}.`)
        Object.assign(earlier, { [field]: '' })
        emptied.add(earlier)
      }
      holders.set(value, record)
    }
  }

  return {
    clear: replace,
    remove: replace ? [] : others.filter(each => ends(each) && !keeps(each)).map(each => each.id),
    put: [...(replace ? remaining : remaining.filter(each => emptied.has(each))), ...records],
  }
}

/** Writes a change; part of the caller's transaction. */
export async function applyChange<T extends Row>(collection: Collection<T>, change: Change<T>) {
  if (change.clear) await collection.clear()
  else if (change.remove.length > 0) await collection.delete(change.remove)
  if (change.put.length > 0) await collection.putAll(change.put)
}

const textAt =
  <T extends Row>(field: string): Key<T> =>
  record =>
    (record as Record<string, unknown>)[field] as string | null

/** Keeps only the last of several records with the same key. */
export function lastOfEach<T>(records: readonly T[], key: Key<T>): T[] {
  const last = new Map<string | null, T>()
  for (const record of records) {
    last.delete(key(record))
    last.set(key(record), record)
  }
  return [...last.values()]
}
