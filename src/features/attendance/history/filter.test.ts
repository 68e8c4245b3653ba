import { expect, test } from 'vitest'
import { WibTime } from '@/core/time'
import { parseRiwayatEntry, type RiwayatEntry } from './entries'
import { applyRiwayatFilters, groupRiwayatEntries, rangeLabel, sortRiwayatEntries } from './filter'

const entry = (id: string, values: Partial<RiwayatEntry>): RiwayatEntry => ({
  ...parseRiwayatEntry({ id, tanggal: '2026-03-03', status: 'Hadir', namaLengkap: id, nis: `24${id}` }),
  ...values,
})

const rows = [
  entry('Ani', { namaAsrama: 'Putri', namaKamar: 'Melati 1' }),
  entry('Budi', { namaAsrama: 'Putra', status: 'hadir', synced: false }),
  entry('Cahya', { namaAsrama: 'Putra', status: 'Alpa', namaKegiatan: 'Mengaji Kitab' }),
  entry('Dewi', { status: 'Dispensasi' }),
]
const everything = { asramaFilter: null, query: '', statusFilter: null }

test.each([
  [{}, ['Ani', 'Budi', 'Cahya', 'Dewi'], { total: 4, hadir: 2, alpa: 1, izin: 0, pending: 1 }],
  [{ statusFilter: 'hadir' }, ['Ani', 'Budi'], { total: 4, hadir: 2 }],
  [{ asramaFilter: 'Putra', statusFilter: 'alpa' }, ['Cahya'], { total: 2, hadir: 1, alpa: 1 }],
  [{ asramaFilter: 'putra' }, [], { total: 0 }],
  [{ query: ' MELATI ' }, ['Ani'], { total: 1 }],
  [{ query: '24b' }, ['Budi'], { pending: 1 }],
  [{ query: 'kitab', statusFilter: 'hadir' }, [], { alpa: 1 }],
] as const)('filtered by %j', (filter, shown, counts) => {
  const result = applyRiwayatFilters(rows, { ...everything, ...filter })
  expect(result.filtered.map(each => each.id)).toEqual(shown)
  expect(result.counts).toMatchObject(counts)
})

test('the newest day first, and rows without a dormitory at its end', () => {
  const yesterday = new Date('2026-03-02T23:59+07:00')
  const sorted = sortRiwayatEntries([
    entry('5', { namaAsrama: 'Putra', time: yesterday }),
    entry('4', {}),
    entry('3', { namaAsrama: 'Putri' }),
    entry('2', { namaAsrama: 'Putra', namaKamar: 'B1' }),
    entry('1', { namaAsrama: 'Putra', namaKamar: 'A1', namaLengkap: 'Zaki' }),
  ])
  expect(
    groupRiwayatEntries(sorted).map(group => [group.heading, ...group.rows.map(each => each.id)]),
  ).toEqual([
    ['Selasa, 3 Mar 2026  •  Putra', '1', '2'],
    ['Selasa, 3 Mar 2026  •  Putri', '3'],
    ['Selasa, 3 Mar 2026  •  Tanpa asrama', '4'],
    ['Senin, 2 Mar 2026  •  Putra', '5'],
  ])
})

test.each([
  [3, 3, 'Hari Ini'],
  [2, 2, '2 Mar 2026'],
  [1, 3, '1 Mar - 3 Mar 2026'],
])('from day %d to %d the button reads "%s"', (from, to, label) => {
  const day = (number: number) => new WibTime(2026, 3, number)
  expect(rangeLabel(day(from), day(to), new WibTime(2026, 3, 3, 9))).toBe(label)
})
