import {
  deskCollections,
  filterScreenTimeLogByIsSynced,
  type LocalDatabase,
  matchSynced,
  type Query,
} from '@/core/database'
import type { FaceBiometrics } from '@/core/faces'
import { getPendingFaceEmbeddings } from '@/core/sync/uploads'

/**
 * Deletes everything that the school does not have yet, or nothing if that fails. Completes with the number of
 * records. Without `biometrics` the faces stay: people who may not enrol faces have not been asked about them.
 */
export async function purgeUnsyncedRecords(
  database: LocalDatabase,
  biometrics: FaceBiometrics | null,
): Promise<number> {
  const records = deskCollections(database)
  const screenTime = database.screenTimeLogCollection
  const faces = [database.santriCollection, { name: 'pendingFaceSamples' }]
  return database.write([...records, screenTime, ...faces], async () => {
    let purged = biometrics ? await purgeFaces(database, biometrics) : 0
    for (const collection of records) purged += await purge(collection.find(matchSynced(false)))
    return purged + (await purge(screenTime.find(filterScreenTimeLogByIsSynced(false))))
  })
}

async function purge(waiting: Pick<Query<object>, 'count' | 'delete'>): Promise<number> {
  const count = await waiting.count()
  await waiting.delete()
  return count
}

/**
 * Deletes the faces only on this device. The next download brings back those that the school has. They are marked as
 * sent, because the next upload would otherwise delete them at the school, too.
 */
async function purgeFaces(database: LocalDatabase, biometrics: FaceBiometrics): Promise<number> {
  const students = await getPendingFaceEmbeddings(database)
  for (const { serverId } of students) {
    await biometrics.updateSantriFaceEmbedding(
      { serverId },
      { embedding: null, sampleCount: 0, synced: true },
    )
    await database.pendingFaceSamples.delete(serverId)
  }
  return students.length
}
