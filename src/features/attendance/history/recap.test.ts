import { expect, test } from 'vitest'
import { parseYmdDate, type WibTime } from '@/core/time'
import { minAlpaFor, PeriodeAlpa, periodeAlpaFor, periodeLabel } from './periods'
import { absenceLine, parseRekapAlpa, sortRekapAlpa } from './recap-entries'

const day = (text: string) => parseYmdDate(text) as WibTime
const summary = (periode: PeriodeAlpa) => [periodeLabel(periode), minAlpaFor(periode)]

test.each([
  ['sepuluhHari', '2025-03-05', '24 Feb – 5 Mar', 6],
  ['sepuluhHari', '2024-03-05', '25 Feb – 5 Mar', 6],
  ['mingguIni', '2026-03-02', '2 Mar', 3],
  ['mingguIni', '2026-03-08', '2 Mar – 8 Mar', 4],
  ['mingguLalu', '2026-03-02', '23 Feb – 1 Mar', 4],
  ['mingguLalu', '2026-03-08', '23 Feb – 1 Mar', 4],
] as const)('%s on %s is %s', (kind, today, label, minAlpa) => {
  expect(summary(periodeAlpaFor(kind, day(today)))).toEqual([label, minAlpa])
})

test.each([
  ['2026-04-17', '2026-05-31', '1 Mei – 31 Mei', 19],
  ['2026-05-01', '2026-05-31', '1 Mei – 31 Mei', 19],
  ['2026-05-24', '2026-05-31', '24 Mei – 31 Mei', 5],
  ['2026-05-31', '2026-05-31', '31 Mei', 3],
])('%s to %s becomes %s', (from, to, label, minAlpa) => {
  expect(summary(PeriodeAlpa.pilih(day(from), day(to)))).toEqual([label, minAlpa])
})

test('the recap keeps who was absent often enough', () => {
  const student = (namaLengkap: string, totalAlpa: unknown, more = {}) => ({
    namaLengkap,
    totalAlpa,
    ...more,
  })
  const rincianAlpa = [{ tanggal: '2026-03-03', namaKegiatan: 'Subuh', jamMulai: '-' }, 'x']
  const data = [
    student('Budi', 6.7, { namaAsrama: '-', namaKamar: ' B1 ', rincianAlpa }),
    student('Ani', 9, { namaAsrama: 'Putri' }),
    student('Cahya', 5),
    student('Dewi', undefined),
    'x',
  ]
  const recap = parseRekapAlpa({ data }, 6)
  expect(recap.map(each => each.totalAlpa)).toEqual([6, 9])
  expect(recap[0]).toMatchObject({ namaAsrama: '', namaKamar: 'B1', nis: '' })
  expect(recap[0]?.rincianAlpa.map(absenceLine)).toEqual(['Sel, 3 Mar  ·  Subuh  ·  '])

  const names = (order: Parameters<typeof sortRekapAlpa>[1]) =>
    sortRekapAlpa(recap, order).map(each => each.namaLengkap)
  expect(names('terbanyak')).toEqual(['Ani', 'Budi'])
  expect(names('nama')).toEqual(['Ani', 'Budi'])
  expect(names('asrama')).toEqual(['Budi', 'Ani'])

  for (const answer of [null, [], { data: {} }]) {
    expect(() => parseRekapAlpa(answer, 6)).toThrow('Balasan rekap Alpa tidak dikenali')
  }
})
