import { expect, test } from 'vitest'
import {
  dayWindow,
  formatDateShortId,
  formatDateTimeWib,
  formatLongDateId,
  formatWib,
  formatYmd,
  indonesianDayName,
  parseClockMinutes,
  parseDateKey,
  parseYmdDate,
  readInstant,
  toWib,
  WibTime,
  wibToUtc,
} from '.'

test('the clock of the school is seven hours ahead of UTC', () => {
  const wib = toWib(new Date('2024-03-05T17:30:00Z'))
  expect(formatWib(wib, 'yyyy-MM-dd HH:mm')).toBe('2024-03-06 00:30')
  expect(wibToUtc(new WibTime(2024, 3, 6)).toISOString()).toBe('2024-03-05T17:00:00.000Z')
})

test('a day of the school begins at 17:00 UTC', () => {
  expect(dayWindow(new Date('2024-03-05T17:30:00Z'))).toEqual({
    start: new Date('2024-03-05T17:00:00Z'),
    end: new Date('2024-03-06T17:00:00Z'),
  })
})

test('wall-clock values carry over, compare and count', () => {
  expect(formatYmd(new WibTime(2024, 13, 0))).toBe('2024-12-31')
  expect(formatYmd(new WibTime(99, 1, 2))).toBe('0099-01-02')
  const night = new WibTime(2024, 2, 29, 22)
  expect(night.plusMinutes(150) > night).toBe(true)
  expect(night.plusDays(1).daysSince(night)).toBe(1)
  expect(new WibTime(2024, 3, 1, 0, 30).minutesSince(night)).toBe(150)
})

test.each([
  ['2024-03-05', '2024-03-04T17:00:00.000Z'],
  ['20240305', '2024-03-04T17:00:00.000Z'],
  ['2024-03-05 07:05:00', '2024-03-05T00:05:00.000Z'],
  ['2024-03-05T07', '2024-03-05T00:00:00.000Z'],
  ['20240305T070509,1239', '2024-03-05T00:05:09.123Z'],
  ['2024-03-05T07:05:00.5Z', '2024-03-05T07:05:00.500Z'],
  ['2024-03-05T07:05+07', '2024-03-05T00:05:00.000Z'],
  ['2024-03-05 07:05 -0330', '2024-03-05T10:35:00.000Z'],
  ['2024-02-30', '2024-02-29T17:00:00.000Z'],
])('%s is a moment', (text, iso) => {
  expect(readInstant(text)?.toISOString()).toBe(iso)
})

test.each([
  '',
  'Kelas 7',
  '05-03-2024',
  ' 2024-03-05',
  '2024-03-05 pagi',
  '2024-03',
  '2024-03-05T7:05',
  null,
])('%j is no moment', value => {
  expect(readInstant(value)).toBeNull()
})

test('a day from a text is the day of the school', () => {
  expect(parseYmdDate(' 2024-03-05 ')).toEqual(new WibTime(2024, 3, 5))
  expect(parseYmdDate('2024-03-05T23:30:00Z')).toEqual(new WibTime(2024, 3, 6))
  expect(parseYmdDate('05-03-2024')).toBeNull()
  expect(parseYmdDate('')).toBeNull()
})

test('day keys and clock texts', () => {
  expect(parseDateKey(' 2024-03-05 ')).toEqual(new WibTime(2024, 3, 5))
  expect(['2024-03', '2024-03-05-01', '2024-03-05T07:00', ''].map(parseDateKey)).toEqual([
    null,
    null,
    null,
    null,
  ])
  expect(['07:30', ' 22:05:59 ', '24:00', '7', '07:3x', ''].map(parseClockMinutes)).toEqual([
    450,
    1325,
    1440,
    null,
    null,
    null,
  ])
})

test('days have Indonesian names', () => {
  expect(indonesianDayName(new WibTime(2024, 3, 10))).toBe('Minggu')
  expect(indonesianDayName(new Date('2024-03-07T17:00:00Z'))).toBe('Jumat')
  expect(formatWib(new WibTime(2024, 8, 5), 'EEEE, dd MMMM yyyy; EEE, d MMM')).toBe(
    'Senin, 05 Agustus 2024; Sen, 5 Agu',
  )
})

test.each([
  [null, '-', '-'],
  ['', '-', '-'],
  ['besok', 'besok', 'besok'],
  ['2024-08-17', '17 Agu 2024', '17 Agu 2024, 00:00 WIB'],
  ['2024-12-01T20:00:00Z', '2 Des 2024', '2 Des 2024, 03:00 WIB'],
  ['2024-05-01 07:05:00', '1 Mei 2024', '1 Mei 2024, 07:05 WIB'],
  [new Date('2024-05-01T00:05:00Z'), '1 Mei 2024', '1 Mei 2024, 07:05 WIB'],
])('%s is shown as %s and %s', (value, day, moment) => {
  expect(formatDateShortId(value)).toBe(day)
  expect(formatDateTimeWib(value)).toBe(moment)
})

test('a long date names the day; what is no date stays as it is', () => {
  expect(formatLongDateId('2024-08-05')).toBe('Senin, 05 Agu 2024')
  expect(formatLongDateId('besok')).toBe('besok')
})
