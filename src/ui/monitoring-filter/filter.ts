import { formatWib, toWib, WibTime } from '@/core/time'

/** What narrows a monitoring list. The empty text means that nothing was chosen. */
export interface MonitoringFilter {
  /** Without both ends the period is all time. The last day belongs to it whole. */
  readonly dateFrom: WibTime | null
  readonly dateTo: WibTime | null
  readonly kamar: string
  readonly kelas: string
  readonly status: string
  readonly kategori: string
  readonly search: string
}

export type Period = Pick<MonitoringFilter, 'dateFrom' | 'dateTo'>

export const allTime: Period = { dateFrom: null, dateTo: null }

export const thisMonth = ({ year, month } = toWib()): Period => ({
  dateFrom: new WibTime(year, month, 1),
  dateTo: new WibTime(year, month + 1, 0, 23, 59, 59),
})

export const today = ({ year, month, day } = toWib()): Period => ({
  dateFrom: new WibTime(year, month, day),
  dateTo: new WibTime(year, month, day, 23, 59, 59),
})

export const noChoices = { kamar: '', kelas: '', status: '', kategori: '' }

/** The filter with which every monitoring list begins. */
export const thisMonthFilter = (now = toWib()): MonitoringFilter => ({
  ...thisMonth(now),
  ...noChoices,
  search: '',
})

/** The period is always chosen, so it does not count. */
export function countActiveFilters(filter: MonitoringFilter): number {
  const { kamar, kelas, status, kategori, search } = filter
  return [kamar, kelas, status, kategori, search.trim()].filter(Boolean).length
}

/** From the first day of this month to any of its days, except today alone. */
export function isThisMonthPeriod({ dateFrom, dateTo }: Period, now = toWib()): boolean {
  if (!dateFrom || !dateTo || isTodayPeriod({ dateFrom, dateTo }, now)) return false
  const isNow = ({ year, month }: WibTime) => year === now.year && month === now.month
  return isNow(dateFrom) && dateFrom.day === 1 && isNow(dateTo)
}

export function isTodayPeriod({ dateFrom, dateTo }: Period, now = toWib()): boolean {
  return dateFrom?.daysSince(now) === 0 && dateTo?.daysSince(now) === 0
}

/** Whether any day from `start` to `end` belongs to the period. With an `end` before `start`, only `start` counts. */
export function isInPeriod(start: Date, { dateFrom, dateTo }: Period, end = start): boolean {
  if (!dateFrom || !dateTo) return true
  const last = end < start ? start : end
  return toWib(last).daysSince(dateFrom) >= 0 && toWib(start).daysSince(dateTo) <= 0
}

/** "03 Mar - 09 Mar"; none for all time. */
export function periodDays({ dateFrom, dateTo }: Period, pattern: string): string | null {
  return dateFrom && dateTo && `${formatWib(dateFrom, pattern)} - ${formatWib(dateTo, pattern)}`
}

export function periodLabel(period: Period, now = toWib()): string {
  if (isThisMonthPeriod(period, now)) return 'Bulan Ini'
  return isTodayPeriod(period, now) ? 'Hari Ini' : (periodDays(period, 'dd MMM') ?? 'Semua Waktu')
}
