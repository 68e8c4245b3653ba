import type { KegiatanAbsensiModel } from '@/core/database'
import { parseIntTrimmed } from '@/core/numbers'
import { toWib } from '@/core/time'

type KegiatanTimes = Pick<KegiatanAbsensiModel, 'jamMulai' | 'jamSelesai' | 'batasTerlambat'>

/** "04:30", "04.30" or "04:30:00" as minutes since midnight; a part that cannot be read counts as 0. */
export function kegiatanMinutes(clock: string): number {
  const [hours = '', minutes = ''] = clock.replaceAll('.', ':').split(':')
  return (parseIntTrimmed(hours) ?? 0) * 60 + (parseIntTrimmed(minutes) ?? 0)
}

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
