import { formatWib, formatYmd, indonesianDayName } from '@/core/time'

/** Days and hours as the school writes them: "2025-03-01" and "07:30", on its own clock. */
export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

export const wibDate = (instant: Date) => formatYmd(instant)
export const wibClock = (instant: Date) => formatWib(instant, 'HH:mm:ss')
export const atWib = (date: string, clock = '00:00') => new Date(`${date}T${clock}+07:00`)
export const dayName = (date: string) => indonesianDayName(atWib(date))
export const shiftDate = (date: string, days: number) => wibDate(new Date(atWib(date).getTime() + days * day))

/** The year in which a day's lessons are: "2024/2025". */
export function schoolYear(date: string): string {
  const year = Number(date.slice(0, 4)) - (date.slice(5, 7) < '07' ? 1 : 0)
  return `${year}/${year + 1}`
}
