import { parseIntTrimmed } from '@/core/numbers'
import { toWib, WibTime, wibToUtc } from './wib'

const ISO =
  /^([+-]?\d{4,6})-?(\d\d)-?(\d\d)(?:[T ](\d\d)(?::?(\d\d)(?::?(\d\d)(?:[.,](\d+))?)?)?(?: ?(?:([Zz])|([+-])(\d\d)(?::?(\d\d))?))?)?$/

/**
 * The one reader of dates in texts and answers: ISO 8601, also compact ("20240305"), with a comma before
 * the fraction or a short offset ("+07"). Without a zone it is the school's time. Anything else is no date.
 */
export function readInstant(value: unknown): Date | null {
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? null : value
  if (value instanceof WibTime) return wibToUtc(value)
  const match = ISO.exec(String(value ?? ''))
  if (!match) return null
  const [, year, month, day, hour, minute, second, fraction, utc, sign, offsetHours, offsetMinutes] = match
  const milliseconds = Number((fraction ?? '').slice(0, 3).padEnd(3, '0'))
  const [y, mo, d, h, mi, s] = [year, month, day, hour, minute, second].map(part => Number(part ?? 0))
  const time = new WibTime(y as number, mo, d, h, mi, s, milliseconds)
  const offset = (sign === '-' ? -1 : 1) * (Number(offsetHours ?? 0) * 60 + Number(offsetMinutes ?? 0))
  const instant = utc || sign ? new Date(time.valueOf() - offset * 60_000) : wibToUtc(time)
  return Number.isNaN(instant.getTime()) ? null : instant
}

/** The school's day that a text or moment names, at midnight. */
export function parseYmdDate(value: unknown): WibTime | null {
  const instant = readInstant(typeof value === 'string' ? value.trim() : value)
  return instant && toWib(instant).startOfDay()
}

/** A day key such as "2024-03-05"; also reads "2024-3-5", and nothing with a time behind it. */
export function parseDateKey(text: string): WibTime | null {
  const parts = text.split('-').map(parseIntTrimmed)
  const [year, month, day] = parts
  if (parts.length !== 3 || year == null || month == null || day == null) return null
  return new WibTime(year, month, day)
}

/** "07:30" or "07:30:00" as minutes since midnight, not limited to one day. */
export function parseClockMinutes(text: string): number | null {
  const [hours, minutes] = text.split(':').map(parseIntTrimmed)
  return hours == null || minutes == null ? null : hours * 60 + minutes
}
