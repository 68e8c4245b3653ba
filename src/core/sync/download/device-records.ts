import type { Collection, Stored } from '@/core/database'
import { isJsonMap } from '@/core/json'
import { ServerRecord } from './server-record'

interface DeviceRecord {
  id?: number
  localId: string
  synced: boolean
}

/** Reads what it can: an element with a value that its field cannot hold does not stop the others. */
export function readEach<T>(list: readonly unknown[], read: (from: ServerRecord) => T | null): T[] {
  return list.filter(isJsonMap).flatMap(element => {
    try {
      return read(new ServerRecord(element)) ?? []
    } catch (error) {
      console.warn(`⚠️ [SYNC] ${element.id ?? element.localId} dilewati: ${error}`)
      return []
    }
  })
}

/** The identifier by which both the device and the school know a record. */
export const readLocalId = (from: ServerRecord): string => from.id('id', 'localId')

/**
 * Lays the school's copies over the records that devices make. What still waits here for its upload is left alone.
 * `read` must not be asynchronous: a transaction that waits too often for anything but the database is lost. False when
 * none of the copies could be read.
 */
export function applyByLocalId<T extends DeviceRecord>(
  collection: Collection<T>,
  list: readonly unknown[],
  read: (from: ServerRecord, localId: string, old: Stored<T> | undefined) => T,
): Promise<boolean> {
  return collection.write(async () => {
    const stored = await collection.withKeys(readEach(list, readLocalId))
    const known = new Map(stored.map(each => [each.localId, each]))
    let isAnyReadable = list.length === 0
    const records = readEach(list, from => {
      const localId = readLocalId(from)
      if (!localId) return null
      const old = known.get(localId)
      const record = old?.synced === false ? null : read(from, localId, old)
      isAnyReadable = true
      return record && old ? { ...record, id: old.id } : record
    })
    await collection.putAll([...new Map(records.map(each => [each.localId, each])).values()])
    return isAnyReadable
  })
}
