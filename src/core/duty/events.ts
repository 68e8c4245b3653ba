import { formatYmd, parseClockMinutes, parseDateKey, type WibTime } from '@/core/time'

/** In minutes. For this long after an event its guards may still be there to clear up. */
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

/** Whether to show the event today: on its own day, or past midnight until its guards have cleared up. */
export function isTaskOfDay(task: TaskHours, nowWib: WibTime): boolean {
  const today = formatYmd(nowWib)
  return task.date === today || (task.date < today && !isLongOver(task, nowWib))
}

/** Whether even the guards who clear up have left. */
export function isLongOver(task: TaskHours, nowWib: WibTime): boolean {
  const window = computeTaskWindow(task)
  return !window || nowWib > window.end.plusMinutes(AFTER_END)
}
