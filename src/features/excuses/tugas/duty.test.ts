import { expect, test } from 'vitest'
import { formatYmd, WibTime } from '@/core/time'
import { dutyDurationText, normalizeClockText, proposedReturn, quarterHourOptions } from './duty'

const march = (day: number) => new WibTime(2026, 3, day)

test.each([
  [3, 3, null, '1 hari penuh'],
  [3, 6, null, '4 hari penuh'],
  [3, 2, null, ''],
  [3, 3, '08:00-11:00', '3 jam'],
  [3, 3, '07:30-16:00', '8 jam 30 menit'],
  [3, 4, '23:45-00:15', '30 menit'],
  [3, 5, '08:00-08:00', '2 hari'],
  [3, 3, '08:00-08:00', ''],
  [3, 3, '11:00-08:00', ''],
])('from the %sth to the %sth, %s: "%s"', (from, to, clocks, text) => {
  const [departTime = '', returnTime = ''] = clocks?.split('-') ?? []
  const dates = { departDate: march(from), returnDate: march(to) }
  expect(dutyDurationText({ ...dates, allDay: !clocks, departTime, returnTime })).toBe(text)
})

test('a time between the quarters of an hour stays among the choices, in its place', () => {
  expect(quarterHourOptions('08:00')).toHaveLength(96)
  const options = quarterHourOptions('16:20')
  expect(options.slice(options.indexOf('16:15'), options.indexOf('16:30') + 1)).toEqual([
    '16:15',
    '16:20',
    '16:30',
  ])
})

test.each([
  ['16:20:00', '16:20'],
  [' 7:5 ', '07:05'],
  ['25:99', '23:59'],
  ['pagi:x', '08:00'],
  ['siang', '08:00'],
  [null, '08:00'],
])('the clock %j is %s', (value, clock) => {
  expect(normalizeClockText(value)).toBe(clock)
})

test.each([
  ['ahead, whole days', '2026-03-13', null, '2026-03-14', null],
  ['ahead, with a time', '2026-03-13', '16:20:00', '2026-03-13', '16:20'],
  ['yesterday, whole days', '2026-03-09', '', '2026-03-11', null],
  ['yesterday, with a time', '2026-03-09', '16:00', '2026-03-10', '16:00'],
  ['unreadable, whole days', 'besok', null, '2026-03-11', null],
  ['unreadable, with a time', '', '07:00', '2026-03-10', '07:00'],
])('a longer duty: return %s', (_what, end, clock, date, time) => {
  const { returnDate, returnTime } = proposedReturn(end, clock, march(10))
  expect([formatYmd(returnDate), returnTime]).toEqual([date, time])
})
