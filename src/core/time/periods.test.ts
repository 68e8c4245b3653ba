import { expect, test } from 'vitest'
import { type Period, periodeLabel, periodTest, WibTime } from '.'

const now = new Date('2026-08-15T00:30:00+07:00')
const rentang = { from: new WibTime(2026, 8, 1), to: new WibTime(2026, 8, 8) }
const dates = [
  '2026-08-14T17:10:00Z',
  '2026-08-09',
  '2026-08-08T23:59:00+07:00',
  '2026-08-01',
  '2025-08-15',
  'kemarin',
  null,
]

test.each<[Partial<Period>, string]>([
  [{}, '0123456'],
  [{ periode: 'hariIni' }, '0'],
  [{ periode: 'tujuhHari' }, '01'],
  [{ periode: 'bulanIni' }, '0123'],
  [{ periode: 'rentang', rentang }, '23'],
  [{ periode: 'semua', rentang }, '0123456'],
])('%j wants the dates %s', (period, wanted) => {
  const isWanted = periodTest({ periode: 'semua', rentang: null, ...period }, now)
  expect(dates.flatMap((date, index) => (isWanted(date) ? index : [])).join('')).toBe(wanted)
})

test('the chip shows the chosen days while they are in force', () => {
  expect(periodeLabel('rentang', { periode: 'rentang', rentang })).toBe('1 Agu - 8 Agu')
  expect(periodeLabel('rentang', { periode: 'semua', rentang })).toBe('Pilih Tanggal')
  expect(periodeLabel('hariIni', { periode: 'rentang', rentang })).toBe('Hari Ini')
})
