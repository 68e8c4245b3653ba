import { WibTime } from '@/core/time'

/** The calendar library uses the device's own time zone. Noon stays on the same day when clocks change. */
export function calendarDay(day: WibTime): Date {
  const date = new Date(2000, 0, 1, 12)
  date.setFullYear(day.year, day.month - 1, day.day)
  return date
}

export const schoolDay = (date: Date): WibTime =>
  new WibTime(date.getFullYear(), date.getMonth() + 1, date.getDate())
