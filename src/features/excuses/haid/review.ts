import type { JsonMap } from '@/core/json'
import { roundHalfAway } from '@/core/numbers'
import { formatWib, parseYmdDate, type WibTime } from '@/core/time'

export interface HaidPeriod {
  readonly start: WibTime
  readonly end: WibTime
  readonly days: number
  /** What was odd about it. */
  readonly flags: readonly string[]
}

export type HaidReviewVerdict = 'belumAda' | 'wajar' | 'perluDitanyakan'

/** What a student's earlier periods say about the next one. */
export interface HaidReview {
  readonly verdict: HaidReviewVerdict
  readonly reason: string
  /** Newest first. */
  readonly periods: readonly HaidPeriod[]
  readonly typicalDays: number | null
  /** From one start to the next. */
  readonly typicalCycleDays: number | null
}

/** Between two periods. */
const LEAST_CLEAN_DAYS = 15
const EXTENDED = 'Diperpanjang'

/** `newStart` is the first day of the period that is to be recorded. Without it the latest period is judged. */
export function reviewHaidHistory(records: readonly JsonMap[], newStart: WibTime | null = null): HaidReview {
  const periods = periodsOf(records)
  const cycles = periods
    .slice(1)
    .map(({ start }, index) => start.daysSince((periods[index] as HaidPeriod).start))
  return {
    ...(newStart ? judgeNewStart(periods, newStart.startOfDay()) : judgeLatest(periods)),
    periods: periods.toReversed(),
    typicalDays: roundedMean(periods.map(({ days }) => days)),
    typicalCycleDays: roundedMean(cycles),
  }
}

function periodsOf(records: readonly JsonMap[]): HaidPeriod[] {
  const started = (record: JsonMap) => String(record.tanggal_mulai)
  const ordered = records.toSorted((one, other) =>
    started(one) === started(other) ? 0 : started(one) < started(other) ? -1 : 1,
  )
  const periods: HaidPeriod[] = []
  for (const record of ordered) {
    const start = parseYmdDate(record.tanggal_mulai)
    const end = parseYmdDate(record.tanggal_selesai)
    if (!start || !end) continue
    const days = Math.max(end.daysSince(start), 0) + 1
    const previous = periods.at(-1)
    const entered = parseYmdDate(record.created_at)
    const flags = {
      'Lebih dari 7 hari': days > 7,
      'Lebih dari 15 hari': days > 15,
      'Jarak suci < 15 hari': previous && cleanDays(previous, start) < LEAST_CLEAN_DAYS,
      'Dicatat mundur': entered && entered.daysSince(start) > 2,
      [EXTENDED]: String(record.alasan_perpanjangan ?? '') !== '',
    }
    const raised = Object.entries(flags).flatMap(([flag, isRaised]) => (isRaised ? [flag] : []))
    periods.push({ start, end, days, flags: raised })
  }
  return periods
}

const cleanDays = (before: HaidPeriod, start: WibTime) => start.daysSince(before.end) - 1

type Judgement = Pick<HaidReview, 'verdict' | 'reason'>

const unknown: Judgement = { verdict: 'belumAda', reason: 'Belum pernah dicatat haid di sistem.' }
const usual: Judgement = { verdict: 'wajar', reason: 'Tidak ada yang janggal.' }
const askFirst = (reason: string): Judgement => ({ verdict: 'perluDitanyakan', reason })

function judgeNewStart(periods: readonly HaidPeriod[], day: WibTime): Judgement {
  if (periods.length === 0) return unknown
  const same = periods.findLast(({ start, end }) => start <= day && day <= end)
  if (same) return askFirst(`Tanggal ini sudah tercatat haid (${haidPeriodText(same.start, same.end)}).`)
  const before = periods.findLast(({ end }) => end < day)
  const clean = before ? cleanDays(before, day) : LEAST_CLEAN_DAYS
  if (clean >= LEAST_CLEAN_DAYS) return usual
  return askFirst(`Masa suci baru ${clean} hari sejak haid terakhir (minimal ${LEAST_CLEAN_DAYS} hari).`)
}

function judgeLatest(periods: readonly HaidPeriod[]): Judgement {
  const latest = periods.at(-1)
  if (!latest) return unknown
  const odd = latest.flags.filter(flag => flag !== EXTENDED)
  return odd.length > 0 ? askFirst(`Periode terakhir: ${odd.join(', ')}.`) : usual
}

export function roundedMean(numbers: readonly number[]): number | null {
  if (numbers.length === 0) return null
  return roundHalfAway(numbers.reduce((sum, each) => sum + each, 0) / numbers.length)
}

/** "3 Jan – 9 Jan 2025". An end before the start tells that she was clean on the first day. */
export function haidPeriodText(start: WibTime, end: WibTime): string {
  if (end < start) return `${formatWib(start, 'd MMM yyyy')} (suci hari pertama)`
  const isOneYear = start.year === end.year
  return `${formatWib(start, isOneYear ? 'd MMM' : 'd MMM yyyy')} – ${formatWib(end, 'd MMM yyyy')}`
}
