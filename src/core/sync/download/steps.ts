import type { Collection, Stored } from '@/core/database'
import { applyChange, type RenewRules, type Row, renew } from './renew'
import { type DownloadRun, readList } from './run'
import type { ServerRecord } from './server-record'

/** What one list of the answer does to the database; part of a transaction over several. */
export interface Step {
  readonly collections: readonly { readonly name: string }[]
  write(): Promise<void>
}

type Rules<T extends Row> = Omit<RenewRules<T>, 'replace' | 'log'>

interface Options<T extends Row> {
  /** Whether the list stands for the whole collection; by default a full download's list does. */
  readonly replaces?: (full: boolean, isFilled: boolean) => boolean
  /** Decides which stored records stay or end, and what they pass on. It may read the collections in `reads`. */
  readonly rules?: (records: readonly T[], stored: readonly Stored<T>[]) => Rules<T> | Promise<Rules<T>>
  readonly reads?: readonly { readonly name: string }[]
  /** Finds the stored records that the downloaded ones may touch. */
  readonly related?: (records: readonly T[]) => Promise<Stored<T>[]>
}

/** Beyond this many, reading the whole collection is quicker than looking each record up. */
const MANY = 500

/** Null when the answer holds no such list. */
export async function listStep<T extends Row>(
  run: DownloadRun,
  name: string,
  collection: Collection<T>,
  read: (from: ServerRecord, now: Date) => T | null,
  { replaces = full => full, rules, reads = [], related }: Options<T> = {},
): Promise<Step | null> {
  const { key, unique } = collection.model
  const list = await readList(run, name, key, read)
  if (!list) return null
  const { records, unreadable } = list
  const keyOf = (record: T) => (record as Record<string, unknown>)[key] as string
  const replace = !run.incomplete.has(name) && replaces(run.full, records.length > 0)

  const readStored = () => {
    if (replace || records.length > MANY) return collection.all()
    if (related) return related(records)
    return unique.length > 1 ? collection.all() : collection.withKeys(records.map(keyOf))
  }

  return {
    collections: [collection, ...reads],
    async write() {
      const stored = await readStored()
      const { keeps, ...others } = (await rules?.(records, stored)) ?? {}
      const change = renew(collection.model, records, stored, {
        ...others,
        replace,
        keeps: each => unreadable.has(keyOf(each)) || !!keeps?.(each),
        log: run.context.log,
      })
      await applyChange(collection, change)
    },
  }
}

/** Several look-ups may find the same record. */
export function uniqueRecords<T extends { id: number }>(found: readonly T[]): T[] {
  return [...new Map(found.map(each => [each.id, each])).values()]
}
