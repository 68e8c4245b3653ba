import { parseYmdDate, type WibTime } from '@/core/time'
import { addDaysInclusive } from '../input/days'
import { type Excuse, formatMonitoringDate } from '../monitoring/excuse'

type Period = Pick<Excuse, 'start' | 'end'>

/** Bleeding after this day of a period is of another kind, and no longer excuses from prayer. */
const LAST_DAY = 15

/** The last day to which an excuse may be extended, and the day to propose; null when that last day is over. */
export function haidExtension({ start, end }: Period, today: WibTime) {
  const limit = addDaysInclusive(parseYmdDate(start) ?? today, LAST_DAY)
  if (limit < today) return null
  const next = (parseYmdDate(end) ?? today).plusDays(1)
  const latest = limit.daysSince(next) < 0 ? limit : next
  return { limit, proposed: latest < today ? today : latest }
}

/** For two days after its end, an excuse can still turn out to have been too short. */
export function canExtendAfterEnd({ end }: Pick<Excuse, 'end'>, today: WibTime): boolean {
  const last = parseYmdDate(end)
  return last !== null && [1, 2].includes(today.daysSince(last))
}

export function haidPeriodOf({ start, end }: Period): string {
  const first = parseYmdDate(start)
  const last = parseYmdDate(end)
  if (first && last && last < first) return `${formatMonitoringDate(start)} (suci hari pertama)`
  return `${formatMonitoringDate(start)} s/d ${formatMonitoringDate(end)}`
}
