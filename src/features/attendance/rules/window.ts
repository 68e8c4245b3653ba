import type { KegiatanAbsensiModel } from '@/core/database'
import { kegiatanMinutes } from '@/core/kegiatan'
import { toWib } from '@/core/time'

type KegiatanTimes = Pick<KegiatanAbsensiModel, 'jamMulai' | 'jamSelesai' | 'batasTerlambat'>

/** The tolerance widens the window on both sides, and both of its end minutes belong to it. */
export function attendanceWindow(kegiatan: KegiatanTimes): { opens: number; closes: number } {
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
  const { opens } = attendanceWindow(kegiatan)
  return [Math.trunc(opens / 60), opens % 60].map(part => String(part).padStart(2, '0')).join(':')
}
