import type { Collection, LocalDatabase } from '@/core/database'
import {
  activityLogUploadItem,
  attendanceUploadItem,
  bukuTamuUploadItem,
  izinKeluarUploadItem,
  patrolUploadItem,
  pelanggaranUploadItem,
  type UploadItem,
} from '../wire'
import { extractSuccessIds, successOf, type UploadContext, uploadRecords } from './channel'

interface Sent {
  id?: number
  localId: string
  synced: boolean
}

/** Sends everything that waits in one collection to "sync/upload". Rejects only when it cannot be read. */
function table<T extends Sent>(
  key: string,
  collectionOf: (db: LocalDatabase) => Collection<T>,
  toItem: (record: T) => UploadItem,
  { chunkSize = 25, answered }: { chunkSize?: number; answered?: (refused: number) => string | null } = {},
) {
  return async (context: UploadContext): Promise<void> => {
    const collection = collectionOf(context.db)
    const confirmed = (answer: unknown, sent: readonly string[]) => {
      const success = successOf(answer)
      if (!success) return []
      const ids = extractSuccessIds(success.results, key)
      const line = answered?.(sent.length - ids.length)
      if (line) context.log(line)
      return ids
    }
    const failed = (error: unknown) => context.log(`⚠️ [SYNC] Exception saat upload chunk ${key}: ${error}`)
    const channel = { collection, path: 'sync/upload', key, chunkSize, toItem, confirmed, failed }
    await uploadRecords(context, channel, await collection.waitingIds())
  }
}

export const uploadAttendances = table('attendances', db => db.attendanceCollection, attendanceUploadItem)
export const uploadPatrols = table('patrols', db => db.patrolCollection, patrolUploadItem)
export const uploadActivityLogs = table('activityLogs', db => db.activityLogCollection, activityLogUploadItem)
export const uploadGuests = table('guests', db => db.bukuTamuCollection, bukuTamuUploadItem)
export const uploadExitPermits = table('exitPermits', db => db.izinKeluarCollection, izinKeluarUploadItem)
/** Photos travel with them, so the chunks are small. */
export const uploadViolations = table('violations', db => db.pelanggaranCollection, pelanggaranUploadItem, {
  chunkSize: 5,
  answered: refused =>
    refused > 0 ? `⚠️ [SYNC] ${refused} pelanggaran tidak disetujui server pada batch ini.` : null,
})
