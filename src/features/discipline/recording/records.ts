import {
  filterPelanggaranTimestampBetween,
  type LocalDatabase,
  localDatabaseProvider,
  type PelanggaranModel,
  sortPelanggaranByTimestampDesc,
  WatchedRecords,
} from '@/core/database'
import { notifierProvider } from '@/core/state'
import { dayWindow, formatYmd, MINUTE } from '@/core/time'

/** A screen that stays open overnight begins the new day with an empty list. */
class TodayPelanggaran extends WatchedRecords<PelanggaranModel[]> {
  protected override start(watching: AbortSignal): void {
    super.start(watching)
    let day = formatYmd(new Date())
    const clock = setInterval(() => {
      const today = formatYmd(new Date())
      if (today !== day) void this.reload()
      day = today
    }, MINUTE)
    watching.addEventListener('abort', () => clearInterval(clock))
  }
}

/** What was recorded on this device today, by anybody, the newest first. */
export const todayPelanggaranProvider = notifierProvider((watch, container) => {
  const database = watch(localDatabaseProvider)
  return new TodayPelanggaran(container, () => getTodayPelanggaran(database))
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
