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
 * Deletes all that the school does not have yet, or nothing when it fails. Gives the number of records. Faces go
 * only with `biometrics`: who may not enrol any has not been asked about them.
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
 * The students stay, and the next download brings the faces that the school has. Those that are gone here count as
 * sent: the school would take a face that is gone and waits for a deletion.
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
