import { readInstant } from './read'
import { asWib, toWib, type WibTime } from './wib'

/** From Monday on, as the school begins its week. */
export const weekDays: readonly string[] = ['Senin', 'Selasa', 'Rabu', 'Kamis', 'Jumat', 'Sabtu', 'Minggu']
const MONTHS = [
  'Januari',
  'Februari',
  'Maret',
  'April',
  'Mei',
  'Juni',
  'Juli',
  'Agustus',
  'September',
  'Oktober',
  'November',
  'Desember',
]

const pad = (value: number, length = 2) => String(value).padStart(length, '0')

/**
 * A moment by the school's clock, in Indonesian. The pattern knows d, dd, MM, MMM, MMMM, yy, yyyy, EEE, EEEE,
 * HH, mm and ss as words of their own: 'EEEE, d MMM yyyy', 'HH:mm WIB'.
 */
export function formatWib(moment: Date | WibTime, pattern: string): string {
  const time = asWib(moment)
  const dayName = weekDays[time.weekday - 1] ?? ''
  const monthName = MONTHS[time.month - 1] ?? ''
  const words: Record<string, string> = {
    d: String(time.day),
    dd: pad(time.day),
    MM: pad(time.month),
    MMM: monthName.slice(0, 3),
    MMMM: monthName,
    yy: pad(time.year % 100),
    yyyy: pad(time.year, 4),
    EEE: dayName.slice(0, 3),
    EEEE: dayName,
    HH: pad(time.hour),
    mm: pad(time.minute),
    ss: pad(time.second),
  }
  return pattern.replace(/[A-Za-z]+/g, word => words[word] ?? word)
}

/** The day key of records and requests: "2024-03-05". */
export function formatYmd(moment: Date | WibTime = new Date()): string {
  return formatWib(moment, 'yyyy-MM-dd')
}

export function indonesianDayName(moment: Date | WibTime = new Date()): string {
  return formatWib(moment, 'EEEE')
}

/** "5 Mar 2024"; a text that is no date stays as it is, and nothing is "-". */
export function formatDateShortId(value: unknown): string {
  const instant = readInstant(value)
  if (!instant) return String(value ?? '') || '-'
  const time = toWib(instant)
  return `${formatWib(time, 'd MMM')} ${time.year}`
}

/** "22:00" for "22:00:00"; a text that is no clock time stays as it is. */
export const formatClock = (text: string): string => text.replace(/^\s*(\d\d?:\d\d):\d\d(\.\d+)?\s*$/, '$1')

/** "07:05" for 425 minutes since midnight. */
export const formatClockMinutes = (minutes: number): string =>
  `${pad(Math.trunc(minutes / 60))}:${pad(minutes % 60)}`

/** A date's text in the form of the pattern; a text that is no date stays as it is. */
export function formatDateText(text: string, pattern: string): string {
  const instant = readInstant(text)
  return instant ? formatWib(instant, pattern) : text
}

/** "Selasa, 05 Mar 2024"; a text that is no date stays as it is. */
export const formatLongDateId = (text: string): string => formatDateText(text, 'EEEE, dd MMM yyyy')

/** "5 Mar 2024, 07:05 WIB"; a text that is no date stays as it is, and nothing is "-". */
export function formatDateTimeWib(value: unknown): string {
  const instant = readInstant(value)
  return formatDateShortId(value) + (instant ? formatWib(instant, ', HH:mm WIB') : '')
}
