import { asJsonMap, type JsonMap } from '@/core/json'
import { giveWay, inPieces } from '@/core/pieces'
import type { DownloadContext } from '../contract'
import type { applyServerExitPermits } from './gate'
import { ServerRecord } from './server-record'

/** One answer of the school on its way into the database. */
export interface DownloadRun {
  readonly context: DownloadContext
  readonly data: JsonMap
  /** The answer holds everything, not only what has changed. */
  readonly full: boolean
  readonly now: Date
  /** Whether the school could know an attendance, by its `id`, when it answered. */
  readonly isKnown: (id: number) => boolean
  /** Leaves alone what is newer than the answer. */
  readonly applyExitPermits: typeof applyServerExitPermits
  /** Students whose face on this device is newer than the answer. */
  readonly changedFaces: ReadonlySet<string>
  /** Modules that did not arrive whole: from them records are added and changed, none deleted. */
  readonly incomplete: Set<string>
}

export interface ReadList<T> {
  readonly records: readonly T[]
  /** Identifiers of elements that could not be read; the stored copies stay. */
  readonly unreadable: ReadonlySet<string>
}

/**
 * Reads one list of the answer; null when there is none. An element without an identifier, or with a value that its
 * field cannot hold, does not stop the others. If all elements are like that, the list counts as not arrived. `read`
 * gives null for what this application has no use for.
 */
export async function readList<T extends object>(
  { context, data, now, incomplete }: DownloadRun,
  name: string,
  key: string,
  read: (from: ServerRecord, now: Date) => T | null,
): Promise<ReadList<T> | null> {
  const list = data[name] ?? null
  if (list === null) return null
  if (!Array.isArray(list)) {
    context.log(`⚠️ [SYNC] "${name}" bukan daftar, dilewati.`)
    incomplete.add(name)
    return null
  }
  const records: T[] = []
  const unreadable = new Set<string>()
  let isAnyReadable = list.length === 0
  for (const piece of inPieces(list as unknown[], 500)) {
    for (const element of piece) {
      const from = new ServerRecord(asJsonMap(element))
      try {
        const record = read(from, now)
        const isIdentified = !!record && !!(record as Record<string, unknown>)[key]
        if (isIdentified) records.push(record)
        isAnyReadable ||= isIdentified || record === null
      } catch (error) {
        const id = from.id('id', 'serverId', 'key', 'menuKey')
        unreadable.add(id)
        context.log(`⚠️ [SYNC] ${name} ${id || '(tanpa id)'} dilewati: ${error}`)
      }
    }
    if (piece.length < list.length) await giveWay()
  }
  if (!isAnyReadable) incomplete.add(name)
  return { records, unreadable }
}

/** Ends the run when another person or role works with the device by now. */
export async function requireOwner({ scope, ownedBy }: DownloadContext): Promise<void> {
  scope.signal.throwIfAborted()
  if (!(await ownedBy())) throw new DOMException('Another session has begun', 'AbortError')
}

/** Writes in one transaction, and only while the person to whom the download belongs still works with the device. */
export async function writeOwned<R>(
  context: DownloadContext,
  collections: readonly { readonly name: string }[],
  work: () => Promise<R>,
): Promise<R> {
  await requireOwner(context)
  return context.db.database.write(collections, async () => {
    const result = await work()
    context.scope.signal.throwIfAborted()
    return result
  })
}
