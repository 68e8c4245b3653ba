import { activityStatus, type KegiatanTimes, kegiatanMinutes } from '@/core/kegiatan'
import { toWib } from '@/core/time'

/**
 * The first activity that runs now; while none does, the one whose start is nearest, before or after. The
 * earlier in the list wins a tie.
 */
export function currentOrNearestKegiatan<K extends KegiatanTimes>(
  kegiatan: readonly K[],
  now: Date,
): K | null {
  const minute = toWib(now).minuteOfDay
  const running = kegiatan.find(each => activityStatus(each, minute) === 'AKTIF')
  const distance = ({ jamMulai }: K) => Math.abs(kegiatanMinutes(jamMulai) - minute)
  return running ?? kegiatan.toSorted((a, b) => distance(a) - distance(b))[0] ?? null
}

/** The end minute still belongs to the activity. */
export function isKegiatanOver({ jamSelesai }: Pick<KegiatanTimes, 'jamSelesai'>, now: Date): boolean {
  return kegiatanMinutes(jamSelesai) < toWib(now).minuteOfDay
}
