import * as step from './catalogue'
import { not } from './conditions'
import type { LocalDatabase } from './local-database'
import type { ActivityLogModel } from './models'

const RETENTION = 48 * 3_600_000

/** Deletes what the school has had for two days. A failure leaves everything as it was and stops nobody. */
export async function pruneSyncedHistory(database: LocalDatabase, now: Date): Promise<void> {
  try {
    await prune(database, new Date(now.getTime() - RETENTION))
    console.info('[prune] Riwayat lama dipangkas.')
  } catch (error) {
    console.warn(`[prune] Gagal memangkas riwayat lama: ${error}`)
  }
}

function prune(database: LocalDatabase, cutoff: Date): Promise<void> {
  const { absensiCollection, patrolCollection, attendanceCollection, activityLogCollection } = database
  const { bukuTamuCollection, izinKeluarCollection, pelanggaranCollection, screenTimeLogCollection } =
    database
  const { specialTaskCollection } = database
  const sent = step.matchSynced(true)
  const stores = [
    absensiCollection,
    patrolCollection,
    attendanceCollection,
    activityLogCollection,
    bukuTamuCollection,
    izinKeluarCollection,
    pelanggaranCollection,
    screenTimeLogCollection,
    specialTaskCollection,
  ]
  return database.write(stores, async () => {
    await absensiCollection.find(sent, step.filterAbsensiScanBefore(cutoff)).delete()
    await patrolCollection.find(sent, step.filterPatrolScanBefore(cutoff)).delete()
    await attendanceCollection.find(sent, step.filterAttendanceCheckInBefore(cutoff)).delete()

    // The only trace of the honor that a guard has earned with a task.
    const tasks = new Set(await specialTaskCollection.find().values('serverId'))
    const provesTask = {
      matches: (log: ActivityLogModel) => !!log.specialTaskId && tasks.has(log.specialTaskId),
    }
    await activityLogCollection.find(sent, step.filterActivityLogBefore(cutoff), not(provesTask)).delete()

    await bukuTamuCollection
      .find(sent, step.filterBukuTamuExited, step.filterBukuTamuExitBefore(cutoff))
      .delete()
    await izinKeluarCollection
      .find(sent, step.filterIzinKeluarByStatus('kembali'), step.filterIzinKeluarReturnedBefore(cutoff))
      .delete()

    await pelanggaranCollection.find(sent, step.filterPelanggaranBefore(cutoff)).delete()
    const withPhoto = await pelanggaranCollection.find(sent, step.filterPelanggaranWithPhoto).all()
    await pelanggaranCollection.putAll(withPhoto.map(each => ({ ...each, buktiFoto: null })))

    await screenTimeLogCollection
      .find(step.filterScreenTimeLogByIsSynced(true), step.filterScreenTimeLogCreatedBefore(cutoff))
      .delete()
  })
}
