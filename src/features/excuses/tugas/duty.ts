import { textOr } from '@/core/json'
import { parseIntTrimmed } from '@/core/numbers'
import { formatClockMinutes, parseClockMinutes, type WibTime } from '@/core/time'
import { lastDayOrToday } from '../input/days'

interface DutyTimes {
  readonly departDate: WibTime
  readonly returnDate: WibTime
  readonly allDay: boolean
  /** "07:30"; they count where the duty does not take whole days. */
  readonly departTime: string
  readonly returnTime: string
}

/** "2 hari 8 jam"; nothing when it would end before it has begun. */
export function dutyDurationText(duty: DutyTimes): string {
  const days = duty.returnDate.daysSince(duty.departDate)
  if (duty.allDay) return days < 0 ? '' : `${days + 1} hari penuh`
  const minutes = days * 1440 + minutesOf(duty.returnTime) - minutesOf(duty.departTime)
  if (minutes <= 0) return ''
  const parts: [number, string][] = [
    [Math.floor(minutes / 1440), 'hari'],
    [Math.floor((minutes % 1440) / 60), 'jam'],
    [minutes % 60, 'menit'],
  ]
  return parts
    .filter(([count]) => count > 0)
    .map(part => part.join(' '))
    .join(' ')
}

const minutesOf = (clock: string) => parseClockMinutes(clock) ?? 0

const quarterHours = Array.from({ length: 96 }, (_, index) => formatClockMinutes(index * 15))

/** The times to choose from, with `current` among them if it lies between two quarters. */
export const quarterHourOptions = (current: string): string[] =>
  !current.includes(':') || quarterHours.includes(current) ? quarterHours : [...quarterHours, current].sort()

/** A clock time out of whatever the school sends: "16:00:00" is "16:00". */
export function normalizeClockText(value: unknown): string {
  const [hour, minute] = textOr(value, '').split(':').map(parseIntTrimmed)
  if (minute === undefined) return '08:00'
  return formatClockMinutes(
    Math.min(Math.max(hour ?? 8, 0), 23) * 60 + Math.min(Math.max(minute ?? 0, 0), 59),
  )
}

/** The return to propose for a student who stays away longer. Without a recorded time, no time is asked for. */
export function proposedReturn(end: string, clock: unknown, today: WibTime) {
  const hasTime = textOr(clock, '').includes(':')
  return {
    returnDate: lastDayOrToday(end, today).plusDays(hasTime ? 0 : 1),
    returnTime: hasTime ? normalizeClockText(clock) : null,
  }
}
