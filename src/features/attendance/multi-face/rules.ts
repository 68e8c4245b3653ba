import type { AbsensiModel, KegiatanAbsensiModel } from '@/core/database'
import { isKegiatanOver } from '../picker/rules'
import { dedupeAttendanceRecords, isAfterWindow, isBeforeWindow } from '../rules'

/** People can be recorded now: the tolerance counts on both sides. */
export const isKegiatanOpen = (kegiatan: KegiatanAbsensiModel, now: Date) =>
  !isBeforeWindow(kegiatan, now) && !isAfterWindow(kegiatan, now)

/** "open" also while the activity is over and its tolerance is not. */
export function kegiatanPhase(kegiatan: KegiatanAbsensiModel, now: Date): 'open' | 'over' | 'ahead' {
  if (isKegiatanOpen(kegiatan, now)) return 'open'
  return isKegiatanOver(kegiatan, now) ? 'over' : 'ahead'
}

/** Who has come to the activity, out of today's records of all activities; each student once, the newest first. */
export function recordedForKegiatan(records: readonly AbsensiModel[], kegiatanServerId: string | undefined) {
  const ofKegiatan = records.filter(each => each.kegiatanServerId === kegiatanServerId)
  return dedupeAttendanceRecords(ofKegiatan, true)
}
