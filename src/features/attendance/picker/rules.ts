import type { KegiatanAbsensiModel } from '@/core/database'
import { toWib } from '@/core/time'
import { kegiatanMinutes } from '../rules'

type Times = Pick<KegiatanAbsensiModel, 'jamMulai' | 'jamSelesai'>

/**
 * The first activity that runs now; while none does, the one whose start is nearest, before or after. The
 * earlier in the list wins a tie.
 */
export function currentOrNearestKegiatan<K extends Times>(kegiatan: readonly K[], now: Date): K | null {
  const minute = toWib(now).minuteOfDay
  const running = kegiatan.find(
    each => kegiatanMinutes(each.jamMulai) <= minute && minute <= kegiatanMinutes(each.jamSelesai),
  )
  const distance = ({ jamMulai }: K) => Math.abs(kegiatanMinutes(jamMulai) - minute)
  return running ?? kegiatan.toSorted((a, b) => distance(a) - distance(b))[0] ?? null
}

/** The end minute still belongs to the activity. */
export function isKegiatanOver({ jamSelesai }: Pick<Times, 'jamSelesai'>, now: Date): boolean {
  return kegiatanMinutes(jamSelesai) < toWib(now).minuteOfDay
}
