import type { AbsensiModel, KegiatanAbsensiModel } from '@/core/database'
import { isKegiatanOver } from '../picker/rules'
import { dedupeAttendanceRecords, isAfterWindow, isBeforeWindow } from '../rules'

/** Whether people can be recorded now. The tolerance counts before the start and after the end. */
export const isKegiatanOpen = (kegiatan: KegiatanAbsensiModel, now: Date) =>
  !isBeforeWindow(kegiatan, now) && !isAfterWindow(kegiatan, now)

/** The phase is also "open" during the tolerance after the activity's end. */
export function kegiatanPhase(kegiatan: KegiatanAbsensiModel, now: Date): 'open' | 'over' | 'ahead' {
  if (isKegiatanOpen(kegiatan, now)) return 'open'
  return isKegiatanOver(kegiatan, now) ? 'over' : 'ahead'
}

/** Who has come to the activity, out of today's records of all activities; each student once, the newest first. */
export function recordedForKegiatan(records: readonly AbsensiModel[], kegiatanServerId: string | undefined) {
  const ofKegiatan = records.filter(each => each.kegiatanServerId === kegiatanServerId)
  return dedupeAttendanceRecords(ofKegiatan, true)
}
