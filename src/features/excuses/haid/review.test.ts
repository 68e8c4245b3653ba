import { expect, test } from 'vitest'
import type { JsonMap } from '@/core/json'
import { parseYmdDate } from '@/core/time'
import { haidPeriodText, reviewHaidHistory, roundedMean } from './review'

const january = (from: number, to: number, more: JsonMap = {}): JsonMap => ({
  tanggal_mulai: `2026-01-${String(from).padStart(2, '0')}`,
  tanggal_selesai: `2026-01-${String(to).padStart(2, '0')}`,
  ...more,
})
const day = (date: string) => parseYmdDate(date)
const flagsOf = (...records: JsonMap[]) => reviewHaidHistory(records).periods[0]?.flags

test.each([
  ['eight days', [january(1, 8)], ['Lebih dari 7 hari']],
  ['fifteen days', [january(1, 15)], ['Lebih dari 7 hari']],
  ['sixteen days', [january(1, 16)], ['Lebih dari 7 hari', 'Lebih dari 15 hari']],
  ['fourteen clean days', [january(25, 30), january(5, 10)], ['Jarak suci < 15 hari']],
  ['fifteen clean days', [january(26, 30), january(5, 10)], []],
  ['entered on the day, by the school’s clock', [january(5, 9, { created_at: '2026-01-04T23:00:00Z' })], []],
  ['entered on the second day after', [january(5, 9, { created_at: '2026-01-07T10:00:00+07:00' })], []],
  ['entered on the third', [january(5, 9, { created_at: '2026-01-07T17:00:00Z' })], ['Dicatat mundur']],
  ['extended', [january(5, 9, { alasan_perpanjangan: ' ' })], ['Diperpanjang']],
])('odd about a period: %s', (_what, records, flags) => {
  expect(flagsOf(...records)).toEqual(flags)
})

const nothingOdd = 'Tidak ada yang janggal.'

test.each([
  ['2026-01-25', 'perluDitanyakan', 'Masa suci baru 14 hari sejak haid terakhir (minimal 15 hari).'],
  ['2026-01-26', 'wajar', nothingOdd],
  ['2026-01-10', 'perluDitanyakan', 'Tanggal ini sudah tercatat haid (5 Jan – 10 Jan 2026).'],
  ['2026-01-04', 'wajar', nothingOdd],
])('after a period from the 5th to the 10th, a start on %s is %s', (start, verdict, reason) => {
  expect(reviewHaidHistory([january(5, 10)], day(start))).toMatchObject({ verdict, reason })
})

test('without a new start the latest period is judged, and an extension alone raises no question', () => {
  const extended = { alasan_perpanjangan: 'Belum suci' }
  expect(reviewHaidHistory([january(1, 5, extended)])).toMatchObject({ verdict: 'wajar', reason: nothingOdd })
  expect(reviewHaidHistory([january(1, 8, extended)])).toMatchObject({
    verdict: 'perluDitanyakan',
    reason: 'Periode terakhir: Lebih dari 7 hari.',
  })
})

test('the usual length is the mean of all periods, and unreadable records are left out', () => {
  const unreadable = { tanggal_mulai: '2026-01-30', tanggal_selesai: null }
  const records = [january(30, 31), unreadable, january(1, 5), { ...january(1, 6), tanggal_mulai: 'kemarin' }]
  const { periods, typicalDays, typicalCycleDays } = reviewHaidHistory(records)
  expect([periods.map(({ days }) => days), typicalDays, typicalCycleDays]).toEqual([[2, 5], 4, 29])
  expect(reviewHaidHistory([january(1, 5)]).typicalCycleDays).toBeNull()
  expect([roundedMean([5, 6]), roundedMean([])]).toEqual([6, null])
})

test('without a readable record there is no history, whatever the new start', () => {
  const nothing = { verdict: 'belumAda', reason: 'Belum pernah dicatat haid di sistem.', periods: [] }
  expect(reviewHaidHistory([{ tanggal_mulai: '2026-01-05' }], day('2026-01-26'))).toMatchObject(nothing)
  expect(reviewHaidHistory([])).toMatchObject(nothing)
})

test.each([
  ['2026-01-03', '2026-01-09', '3 Jan – 9 Jan 2026'],
  ['2025-12-28', '2026-01-04', '28 Des 2025 – 4 Jan 2026'],
  ['2026-03-05', '2026-03-04', '5 Mar 2026 (suci hari pertama)'],
])('from %s to %s reads %s', (start, end, text) => {
  const [first, last] = [day(start), day(end)]
  expect(first && last && haidPeriodText(first, last)).toBe(text)
  if (end < start) {
    expect(reviewHaidHistory([{ tanggal_mulai: start, tanggal_selesai: end }]).periods[0]?.days).toBe(1)
  }
})
