import type { ScheduleModel, ScreenTimeLogModel } from '@/core/database'
import { computeShiftWindow } from '@/core/duty'
import { formatYmd, parseDateKey, toWib } from '@/core/time'

const TOLERANCE_MINUTES = 60
const LONGEST_SHIFT_MS = 14 * 3_600_000

/** True once a guard must have forgotten to check out: an hour after the shift, or after fourteen hours. */
export function checkAutoCutoff(
  { shiftInTime, scheduleId }: Pick<ScreenTimeLogModel, 'shiftInTime' | 'scheduleId'>,
  schedule: ScheduleModel | null,
  now: Date,
): boolean {
  if (scheduleId?.trim() && schedule) {
    const date = parseDateKey(schedule.date) ? schedule.date : formatYmd(toWib(shiftInTime ?? now))
    const shift = computeShiftWindow({ ...schedule, date })
    if (shift && toWib(now) > shift.end.plusMinutes(TOLERANCE_MINUTES)) return true
  }
  return shiftInTime !== null && now.getTime() - shiftInTime.getTime() > LONGEST_SHIFT_MS
}
