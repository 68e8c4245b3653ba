import { equal } from '@/core/database'
import { type WibTime, wibToUtc } from '@/core/time'
import type { Scanner } from '../records'

/** When a guard came to a shift and left it. Times that the attendance lacks are taken from the log of scans. */
export async function getShiftAttendanceStatus(
  { db, userId }: Omit<Scanner, 'now'>,
  scheduleId: string,
  shiftStart: WibTime,
): Promise<{ checkInTime: Date | null; checkOutTime: Date | null }> {
  const attendance = await db.findShiftAttendance(scheduleId, userId, wibToUtc(shiftStart))
  const { checkInTime = null, checkOutTime = null } = attendance ?? {}
  if (checkInTime && checkOutTime) return { checkInTime, checkOutTime }
  const logs = await db.database.activityLogCollection
    .find(equal('userId', userId), equal('scheduleId', scheduleId))
    .all()
  const logged = (...types: string[]) =>
    logs.find(({ activityType }) => types.includes(activityType))?.timestamp ?? null
  return {
    checkInTime: checkInTime ?? logged('SHIFT_IN', 'SHIFT_IN_LATE'),
    checkOutTime: checkOutTime ?? logged('SHIFT_OUT', 'SHIFT_OUT_EARLY'),
  }
}
