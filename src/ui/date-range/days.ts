import { WibTime } from '@/core/time'

/** The calendar library knows days only as the device's own midnights; noon keeps clear of changed clocks. */
export function calendarDay(day: WibTime): Date {
  const date = new Date(2000, 0, 1, 12)
  date.setFullYear(day.year, day.month - 1, day.day)
  return date
}

export const schoolDay = (date: Date): WibTime =>
  new WibTime(date.getFullYear(), date.getMonth() + 1, date.getDate())
