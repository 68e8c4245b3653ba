import { expect, test } from 'vitest'
import { WibTime } from '@/core/time'
import { thisMonthFilter } from '@/ui/monitoring-filter'
import { matchesIzinFilter, readPermit } from './permit'
import { exitStatuses, homeStatuses } from './statuses'

const now = new Date('2026-03-03T09:00:00+07:00')
const at = (day: string, clock = '08:00') => `2026-${day}T${clock}:00+07:00`
const out = { status: 'keluar', exitTime: at('03-03'), estimatedReturnTime: at('03-03', '10:00') }
const overdue = { ...out, estimatedReturnTime: at('03-03', '08:30') }
const back = { ...out, status: 'kembali', actualReturnTime: at('03-03', '08:50') }
const backLate = { ...overdue, ...back, estimatedReturnTime: at('03-03', '08:30') }

test.each([
  ['out', out, 'Di Luar/Di Luar/Sedang di Luar', 'Sedang Pulang/Keluar/Sedang Pulang (Keluar)'],
  ['overdue', overdue, 'Di Luar/Di Luar/Sedang di Luar', 'Terlambat/Keluar/Terlambat'],
  ['back', back, 'Kembali/Kembali/Sudah Kembali', 'Sudah Kembali/Kembali/Sudah Kembali'],
  ['back late', backLate, 'Kembali/Kembali/Sudah Kembali', 'Terlambat/Kembali/Terlambat'],
  [
    'marked out, with a return',
    { ...back, status: 'keluar' },
    'Di Luar/Kembali/Sudah Kembali',
    'Sedang Pulang/Kembali/Sudah Kembali',
  ],
  [
    'with a blank',
    { status: 'Keluar ' },
    'Kembali/Di Luar/Sedang di Luar',
    'Sudah Kembali/Keluar/Sedang Pulang (Keluar)',
  ],
  ['without a word', {}, 'Di Luar/Di Luar/Sedang di Luar', 'Sedang Pulang/Keluar/Sedang Pulang (Keluar)'],
])('%s reads for staff, family and in the sheet', (_what, row, exit, home) => {
  const permit = readPermit(row)
  const shown = [exitStatuses, homeStatuses].map(({ staff, child, sheet }) =>
    [staff, child, sheet].map(statusOf => statusOf(permit, now).label).join('/'),
  )
  expect(shown).toEqual([exit, home])
})

const march = thisMonthFilter(new WibTime(2026, 3, 3))
const february = thisMonthFilter(new WibTime(2026, 2, 3))

test.each([
  ['a part of the name', { nama_lengkap: 'Ahmad Fauzan' }, { search: 'fauzan' }, true],
  ['a part of the reason', { keperluan: 'Beli Buku' }, { search: 'buku' }, true],
  ['neither', { nama: 'Ahmad', nis: 24 }, { search: 'buku' }, false],
  ['the dormitory for a room', { kamar: '3', asrama: 'Al-Fatih' }, { kamar: 'al-fatih' }, true],
  ['another class', { kelas: 'VII A' }, { kelas: 'vii b' }, false],
  ['late and out', overdue, { status: 'terlambat' }, true],
  ['late and back', backLate, { status: 'terlambat' }, true],
  ['in time', back, { status: 'terlambat' }, false],
  ['no status', {}, { status: 'keluar' }, false],
  ['the last second of the month', { ...back, exitTime: '2026-03-31T16:59:59Z' }, {}, true],
  ['the first of the next', { ...back, exitTime: '2026-03-31T17:00:00Z' }, {}, false],
  ['last month and back', { ...back, exitTime: at('02-25') }, {}, false],
  ['last month and still out', { ...out, exitTime: at('02-25') }, {}, true],
  ['out since then, asked for then', { ...out, exitTime: at('02-25') }, february, true],
  ['an unreadable time', { ...back, exitTime: 'kemarin' }, {}, true],
])('filter: %s', (_what, row, wanted, passes) => {
  expect(matchesIzinFilter(readPermit(row), { ...march, ...wanted }, now)).toBe(passes)
})
