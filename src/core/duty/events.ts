import { formatYmd, parseClockMinutes, parseDateKey, type WibTime } from '@/core/time'

/** Who clears up after an event may still leave it when its day is over. */
const AFTER_END = 2 * 60

export interface TaskWindow {
  readonly start: WibTime
  readonly end: WibTime
}

export interface TaskHours {
  readonly date: string
  readonly startTime: string
  readonly endTime: string
}

/** Ends on the next day when its end is not after its start: equal times mean a whole day. */
export function computeTaskWindow({ date, startTime, endTime }: TaskHours): TaskWindow | null {
  const day = parseDateKey(date)
  const start = parseClockMinutes(startTime)
  const end = parseClockMinutes(endTime)
  if (!day || start === null || end === null) return null
  return { start: day.plusMinutes(start), end: day.plusDays(end > start ? 0 : 1).plusMinutes(end) }
}

/** On every day on which the event takes place, and for a while after. One until midnight has no part in the next day. */
export function isTaskOfDay(task: TaskHours, nowWib: WibTime): boolean {
  const today = formatYmd(nowWib)
  if (task.date >= today) return task.date === today
  const window = computeTaskWindow(task)
  if (!window) return false
  return formatYmd(window.end.plusMinutes(-1)) === today || nowWib <= window.end.plusMinutes(AFTER_END)
}
