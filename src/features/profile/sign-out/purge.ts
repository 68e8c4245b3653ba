import {
  deskCollections,
  filterScreenTimeLogByIsSynced,
  type LocalDatabase,
  matchSynced,
  type Query,
} from '@/core/database'

/** Deletes all that the school does not have yet, or nothing when it fails. Gives the number of records. */
export async function purgeUnsyncedRecords(database: LocalDatabase): Promise<number> {
  const records = deskCollections(database)
  const screenTime = database.screenTimeLogCollection
  return database.write([...records, screenTime], async () => {
    let purged = 0
    for (const collection of records) purged += await purge(collection.find(matchSynced(false)))
    return purged + (await purge(screenTime.find(filterScreenTimeLogByIsSynced(false))))
  })
}

async function purge(waiting: Pick<Query<object>, 'count' | 'delete'>): Promise<number> {
  const count = await waiting.count()
  await waiting.delete()
  return count
}
