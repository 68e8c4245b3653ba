import { expect, test } from 'vitest'
import { formatWib, WibTime } from '@/core/time'
import {
  allTime,
  countActiveFilters,
  isInPeriod,
  isThisMonthPeriod,
  isTodayPeriod,
  type Period,
  periodLabel,
  thisMonthFilter,
  today,
} from './filter'

test.each([
  [new WibTime(2025, 3, 15, 9), '2025-03-01 00:00:00', '2025-03-31 23:59:59'],
  [new WibTime(2024, 2, 10), '2024-02-01 00:00:00', '2024-02-29 23:59:59'],
  [new WibTime(2025, 12, 5), '2025-12-01 00:00:00', '2025-12-31 23:59:59'],
])('this month %#', (now, first, last) => {
  const { dateFrom, dateTo } = thisMonthFilter(now)
  const shown = [dateFrom, dateTo].map(time => time && formatWib(time, 'yyyy-MM-dd HH:mm:ss'))
  expect(shown).toEqual([first, last])
})

const days = (from: WibTime, to: WibTime): Period => ({ dateFrom: from, dateTo: to })
const april = new WibTime(2025, 4, 12, 23, 50)
const first = new WibTime(2025, 4, 1, 8)

test.each([
  ['Bulan Ini', thisMonthFilter(april), april],
  ['Bulan Ini', days(new WibTime(2025, 4, 1), new WibTime(2025, 4, 10)), april],
  ['Hari Ini', today(april), april],
  ['Hari Ini', today(first), first],
  ['Bulan Ini', thisMonthFilter(first), first],
  ['03 Mar - 09 Mar', days(new WibTime(2025, 3, 3), new WibTime(2025, 3, 9)), april],
  ['01 Apr - 01 Mei', days(new WibTime(2025, 4, 1), new WibTime(2025, 5, 1)), april],
  ['Semua Waktu', allTime, april],
])('%s %#', (label, period, now) => {
  expect(periodLabel(period, now)).toBe(label)
  expect(isThisMonthPeriod(period, now)).toBe(label === 'Bulan Ini')
  expect(isTodayPeriod(period, now)).toBe(label === 'Hari Ini')
})

test('the last day of a period belongs to it whole, by the clock of the school', () => {
  const period = days(new WibTime(2025, 3, 3), new WibTime(2025, 3, 9))
  const moments = [
    '2025-03-02T16:59:59Z',
    '2025-03-02T17:00:00Z',
    '2025-03-09T16:59:59Z',
    '2025-03-09T17:00:00Z',
  ]
  expect(moments.map(moment => isInPeriod(new Date(moment), period))).toEqual([false, true, true, false])
  expect(isInPeriod(new Date(0), allTime)).toBe(true)
})

test('choices and a search count as active filters, the period and blanks do not', () => {
  const filter = thisMonthFilter()
  expect(countActiveFilters({ ...filter, search: '  ' })).toBe(0)
  expect(countActiveFilters({ ...filter, kamar: 'Al-Fatih 1', status: 'Aktif', search: 'ani' })).toBe(3)
})
