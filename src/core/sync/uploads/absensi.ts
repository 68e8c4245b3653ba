import type { AbsensiModel } from '@/core/database'
import { toWib } from '@/core/time'
import type { Tabs } from '@/platform/tabs'
import { absensiUploadItem, hasResetClock } from '../wire'
import { idsOf, successOf, type UploadContext, uploadRecords } from './channel'

const QUEUE = 'sync-absensi'

/** Only one of these uploads runs at a time, in whichever tab, so that nothing goes up twice. */
export async function queueAbsensiUpload(tabs: Tabs, context: UploadContext): Promise<void> {
  await tabs.withLock(QUEUE, () => uploadAbsensi(context))
}

/** Students' attendance. A scan from a device that had lost its clock goes up with the time of the upload. */
export async function uploadAbsensi(context: UploadContext, runTime = new Date()): Promise<void> {
  const { db, log } = context
  const noteCorrection = (record: AbsensiModel) => {
    if (!hasResetClock(record, runTime)) return
    const year = toWib(record.waktuScan).year
    log(
      `⚠️ [ABSENSI SYNC] Koreksi waktuScan epoch reset (${year}) pada item ${record.localId} ke waktu sekarang.`,
    )
  }
  const confirmed = (answer: unknown, sent: readonly string[]) => {
    const success = successOf(answer)
    if (!success) {
      log(`⚠️ [ABSENSI SYNC] Server tidak mengembalikan success=true. Response: ${JSON.stringify(answer)}`)
      return []
    }
    // Servers that name no identifiers accept a chunk as a whole.
    if (success.successIds === undefined || success.successIds === null) return sent
    const ids = idsOf(success.successIds)
    const refused = ids ? sent.length - new Set(ids).size : 0
    if (refused > 0) {
      log(`⚠️ [ABSENSI SYNC] ${refused} item gagal disync ke server. Akan dicoba ulang di sync berikutnya.`)
    }
    return ids ?? []
  }
  const channel = {
    collection: db.absensiCollection,
    path: 'absensi/sync',
    key: 'absensiList',
    chunkSize: 10,
    toItem: (record: AbsensiModel) => absensiUploadItem(record, runTime),
    offered: noteCorrection,
    confirmed,
    failed: (error: unknown) => log(`⚠️ [ABSENSI SYNC] Exception saat upload chunk: ${error}`),
  }
  await uploadRecords(context, channel, await db.absensiCollection.waitingIds())
}
