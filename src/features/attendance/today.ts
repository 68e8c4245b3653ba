import {
  type AbsensiModel,
  filterAbsensiWaktuScanBetween,
  type LocalDatabase,
  sortAbsensiByWaktuScanDesc,
  withoutFace,
} from '@/core/database'
import { dayWindow } from '@/core/time'
import { backfillNames, dedupeAttendanceRecords, needsNameBackfill } from './rules'

/** This device's records of the school's day, of all activities, the newest first. */
export async function loadTodayAttendanceRecords(
  database: LocalDatabase,
  now = new Date(),
): Promise<AbsensiModel[]> {
  const { start, end } = dayWindow(now)
  const today = database.absensiCollection.find(
    filterAbsensiWaktuScanBetween(start, end),
    sortAbsensiByWaktuScanDesc,
  )
  const records = dedupeAttendanceRecords(await today.all())
  return records.some(needsNameBackfill)
    ? backfillNames(records, await database.santriCollection.find(withoutFace).all())
    : records
}
