import { parseYmdDate, WibTime } from '@/core/time'

/** The last day of a span that begins on `first`. */
export const addDaysInclusive = (first: WibTime, days: number): WibTime =>
  first.startOfDay().plusDays(days - 1)

export const firstPickableDay = new WibTime(2024)

/** The calendars' last day: 1 January 2030, or from 2029 on a year after the given day. */
export const lastPickableDay = ({ year, month, day }: WibTime): WibTime =>
  year < 2029 ? new WibTime(2030) : new WibTime(year + 1, month, day)

/** From where an excuse is extended: its last day, or today when that is over or unknown. */
export function lastDayOrToday(end: unknown, today: WibTime): WibTime {
  const last = parseYmdDate(end)
  return last && last > today ? last : today
}

/** Whether an excuse covers the day. One without an end, or with an end before its start, covers its first day. */
export function isWithinDateFilter(start: unknown, end: unknown, day: WibTime | null): boolean {
  if (!day) return true
  const first = parseYmdDate(start)
  if (!first) return false
  const last = parseYmdDate(end)
  return day.daysSince(first) >= 0 && day.daysSince(last && last > first ? last : first) <= 0
}
