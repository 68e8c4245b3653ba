import type { DashboardState } from '@/core/dashboard'
import { formatWib } from '@/core/time'

export interface StatusChip {
  readonly label: string
  readonly tone: 'good' | 'open' | 'missing' | 'over'
  /** What a tap opens; without it the chip only tells. */
  readonly location?: string
}

const administrators = ['admin', 'super_admin', 'admin_lembaga', 'admin_smk']

/** While something is not known yet, nothing is said about it. */
export function statusChipsFor(
  role: string,
  { totalSantri, shiftAttendance }: Pick<DashboardState, 'totalSantri' | 'shiftAttendance'>,
  isDutyKnown: boolean,
): StatusChip[] {
  if (administrators.includes(role))
    return totalSantri > 0 ? [{ label: `${totalSantri} Santri`, tone: 'good' }] : []
  if (role !== 'satpam') return []
  const { checkInTime, checkOutTime } = shiftAttendance ?? {}
  if (checkOutTime) return [{ label: `Selesai Dinas (${formatWib(checkOutTime, 'HH:mm')})`, tone: 'over' }]
  if (checkInTime)
    return [{ label: `✅ Dinas Aktif (Masuk: ${formatWib(checkInTime, 'HH:mm')})`, tone: 'good' }]
  if (!isDutyKnown) return []
  return [{ label: '⚠️ Belum Absen Masuk (Ketuk untuk Scan)', tone: 'missing', location: '/scan' }]
}
