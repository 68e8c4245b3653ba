import type { DashboardState } from '@/core/dashboard'
import { isLongBefore } from '@/core/duty'
import { formatWib, formatYmd, toWib } from '@/core/time'
import { isDayOff, shiftDateLabel } from '../guard/shifts'

export interface StatusChip {
  readonly label: string
  readonly tone: 'good' | 'open' | 'missing' | 'over'
  /** What a tap opens. Without it the chip cannot be tapped. */
  readonly location?: string
}

type Facts = Pick<DashboardState, 'totalSantri' | 'shiftAttendance' | 'activeSchedule' | 'schedules'>

const administrators = ['admin', 'super_admin', 'admin_lembaga', 'admin_smk']

/** There is no chip for what is not known yet. */
export function statusChipsFor(
  role: string,
  { totalSantri, shiftAttendance, activeSchedule, schedules }: Facts,
  isDutyKnown: boolean,
  nowWib = toWib(),
): StatusChip[] {
  if (administrators.includes(role))
    return totalSantri > 0 ? [{ label: `${totalSantri} Santri`, tone: 'good' }] : []
  if (role !== 'satpam') return []
  const { checkInTime, checkOutTime } = shiftAttendance ?? {}
  if (checkOutTime) return [{ label: `Selesai Dinas (${formatWib(checkOutTime, 'HH:mm')})`, tone: 'over' }]
  if (checkInTime)
    return [{ label: `✅ Dinas Aktif (Masuk: ${formatWib(checkInTime, 'HH:mm')})`, tone: 'good' }]
  if (!isDutyKnown) return []
  const next = activeSchedule ?? schedules.find(schedule => !isDayOff(schedule))
  const today = formatYmd(nowWib)
  if (next && isLongBefore(next, nowWib)) {
    const day = next.date === today ? '' : `${shiftDateLabel(next.date)} `
    return [{ label: `Masuk ${day}pukul ${next.startTime}`, tone: 'over' }]
  }
  return [{ label: '⚠️ Belum Absen Masuk (Ketuk untuk Scan)', tone: 'missing', location: '/scan' }]
}
