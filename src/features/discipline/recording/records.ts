import {
  filterPelanggaranTimestampBetween,
  type LocalDatabase,
  localDatabaseProvider,
  sortPelanggaranByTimestampDesc,
  WatchedRecords,
} from '@/core/database'
import { notifierProvider } from '@/core/state'
import { dayWindow } from '@/core/time'

/** What was recorded on this device today, by anybody, the newest first. */
export const todayPelanggaranProvider = notifierProvider((watch, container) => {
  const database = watch(localDatabaseProvider)
  return new WatchedRecords(container, () => getTodayPelanggaran(database))
})

export const violationRulesProvider = notifierProvider((watch, container) => {
  const { violationRuleCollection } = watch(localDatabaseProvider)
  return new WatchedRecords(container, () => violationRuleCollection.all())
})

function getTodayPelanggaran({ pelanggaranCollection }: LocalDatabase) {
  const { start, end } = dayWindow()
  return pelanggaranCollection
    .find(filterPelanggaranTimestampBetween(start, end), sortPelanggaranByTimestampDesc)
    .all()
}
