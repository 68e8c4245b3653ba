import { expect, test } from 'vitest'
import { formatYmd, WibTime } from '@/core/time'
import { addDaysInclusive, isWithinDateFilter, lastPickableDay } from './days'

const day = new WibTime(2026, 3, 10, 14)

test.each([
  ['its first day', '2026-03-10', '2026-03-12', true],
  ['its last day', '2026-03-08T22:00:00+07:00', '2026-03-10', true],
  ['the day after', '2026-03-08', '2026-03-09', false],
  ['no end', '2026-03-10', null, true],
  ['no end, a day later', '2026-03-09', 'null', false],
  ['an end before the start', '2026-03-10', '2026-03-09', true],
  ['the evening before in London', '2026-03-09T17:30:00Z', '', true],
  ['no start', '', '2026-03-10', false],
])('an excuse covers a day: %s', (_what, start, end, covers) => {
  expect(isWithinDateFilter(start, end, day)).toBe(covers)
  expect(isWithinDateFilter(start, end, null)).toBe(true)
})

test('days are counted with both ends, over the end of a month', () => {
  expect(formatYmd(addDaysInclusive(new WibTime(2026, 2, 25, 23), 7))).toBe('2026-03-03')
  expect(addDaysInclusive(day, 1)).toEqual(new WibTime(2026, 3, 10))
})

test('a calendar always has a year to choose from', () => {
  expect(formatYmd(lastPickableDay(day))).toBe('2030-01-01')
  expect(formatYmd(lastPickableDay(new WibTime(2029, 6, 5)))).toBe('2030-06-05')
})
