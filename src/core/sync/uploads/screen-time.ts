import { filterScreenTimeLogByIsSynced, type LocalDatabase, matchUserId } from '@/core/database'
import { screenTimeLogUploadItem } from '../wire'
import { idsOf, mapOf, successOf, type UploadContext, uploadRecords } from './channel'

/** The school counts every log as the signed-in person's, so nobody else's may go up. */
export function getUnsyncedScreenTimeLogs(db: LocalDatabase, userId: string) {
  return db.screenTimeLogCollection.find(filterScreenTimeLogByIsSynced(false), matchUserId(userId)).all()
}

export async function uploadScreenTimeLogs(context: UploadContext, userId: string): Promise<void> {
  const { db, log } = context
  const confirmed = (answer: unknown, sent: readonly string[]) => {
    const success = successOf(answer)
    if (!success) {
      const response = JSON.stringify(answer)
      log(`⚠️ [SYNC] Screen time chunk: server tidak mengembalikan success=true. Response: ${response}`)
      return []
    }
    const results = mapOf(success.results)
    const named = results?.successIds
    if (named !== undefined && named !== null) {
      const ids = idsOf(named) ?? []
      const count = new Set(ids).size
      if (count > 0) {
        log(`✅ [SYNC] Screen time chunk: ${count}/${sent.length} log berhasil disync ke server.`)
      }
      return ids
    }
    const refused = results?.failed ?? 0
    if (refused !== 0) {
      log(`⚠️ [SYNC] Screen time chunk: ${refused} log gagal di server. Akan dicoba ulang.`)
      return []
    }
    log(`✅ [SYNC] Screen time chunk: semua ${sent.length} log disync (legacy mode).`)
    return sent
  }
  const channel = {
    collection: db.screenTimeLogCollection,
    path: 'screen-time',
    key: 'screenTimeLogs',
    chunkSize: 25,
    toItem: screenTimeLogUploadItem,
    confirmed,
    failed: (error: unknown) => log(`⚠️ [SYNC] Gagal mengunggah screen time logs chunk: ${error}`),
  }
  const logs = await getUnsyncedScreenTimeLogs(db, userId)
  const ids = logs.map(each => each.id)
  await uploadRecords(context, channel, ids)
}
