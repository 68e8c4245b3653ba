import type { KegiatanAbsensiModel } from '@/core/database'
import { kegiatanMinutes } from '@/core/kegiatan'
import { formatClockMinutes, toWib } from '@/core/time'

type KegiatanTimes = Pick<KegiatanAbsensiModel, 'jamMulai' | 'jamSelesai' | 'batasTerlambat'>

/** The tolerance widens the window on both sides, and both of its end minutes belong to it. */
function attendanceWindow(kegiatan: KegiatanTimes): { opens: number; closes: number } {
  return {
    opens: kegiatanMinutes(kegiatan.jamMulai) - kegiatan.batasTerlambat,
    closes: kegiatanMinutes(kegiatan.jamSelesai) + kegiatan.batasTerlambat,
  }
}

export function isBeforeWindow(kegiatan: KegiatanTimes, now: Date): boolean {
  return toWib(now).minuteOfDay < attendanceWindow(kegiatan).opens
}

export function isAfterWindow(kegiatan: KegiatanTimes, now: Date): boolean {
  return toWib(now).minuteOfDay > attendanceWindow(kegiatan).closes
}

/** "04:15": the minute from which cards are accepted. */
export function openingTime(kegiatan: KegiatanTimes): string {
  return formatClockMinutes(attendanceWindow(kegiatan).opens)
}
