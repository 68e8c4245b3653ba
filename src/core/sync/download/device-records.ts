import type { Collection, Stored } from '@/core/database'
import { isObject, ServerRecord } from './server-record'

interface DeviceRecord {
  id?: number
  localId: string
  synced: boolean
}

/** Reads what it can: an element with a value that its field cannot hold does not stop the others. */
export async function readEach<T>(
  list: readonly unknown[],
  read: (from: ServerRecord) => T | null | Promise<T | null>,
): Promise<T[]> {
  const records: T[] = []
  for (const element of list) {
    if (!isObject(element)) continue
    try {
      const record = await read(new ServerRecord(element))
      if (record) records.push(record)
    } catch (error) {
      console.warn(`⚠️ [SYNC] ${element.id ?? element.localId} dilewati: ${error}`)
    }
  }
  return records
}

/**
 * Lays the school's copies over the records that devices make. What still waits here for its upload is left
 * alone. `read` gets the stored record, and may wait for the database only.
 */
export async function applyByLocalId<T extends DeviceRecord>(
  collection: Collection<T>,
  list: readonly unknown[],
  read: (from: ServerRecord, localId: string, old: Stored<T> | undefined) => T | Promise<T>,
): Promise<void> {
  const keyOf = (from: ServerRecord) => from.id('id', 'localId')
  const stored = await collection.withKeys(list.filter(isObject).map(each => keyOf(new ServerRecord(each))))
  const known = new Map(stored.map(each => [each.localId, each]))
  const records = await readEach(list, async from => {
    const localId = keyOf(from)
    const old = known.get(localId)
    if (!localId || old?.synced === false) return null
    const record = await read(from, localId, old)
    return old ? { ...record, id: old.id } : record
  })
  await collection.putAll([...new Map(records.map(each => [each.localId, each])).values()])
}
