import type { KegiatanAbsensiModel } from '@/core/database'
import { parseClockMinutes } from '@/core/time'

export type ActivityStatus = 'AKTIF' | 'SELESAI' | 'MENDATANG'

/** Both the first and the last minute belong to the activity. */
export function activityStatus(
  { jamMulai, jamSelesai }: Pick<KegiatanAbsensiModel, 'jamMulai' | 'jamSelesai'>,
  minuteOfDay: number,
): ActivityStatus {
  if (minuteOfDay > minuteOf(jamSelesai)) return 'SELESAI'
  return minuteOfDay >= minuteOf(jamMulai) ? 'AKTIF' : 'MENDATANG'
}

/** The school writes "07:30" and "07.30". */
const minuteOf = (clock: string) => parseClockMinutes(clock.replaceAll('.', ':')) ?? 0
