import { expect, test } from 'vitest'
import { WibTime } from '@/core/time'
import { thisMonthFilter } from '@/ui/monitoring-filter'
import { matchesPrestasiFilter, readAchievement } from './achievement'
import { isOfPlace, readViolation, readViolationAnswer, violationQuery } from './violation'

const march = thisMonthFilter(new WibTime(2026, 3, 3))

test('the school is asked only for the filters that it knows', () => {
  const status = 'Belum Disanksi'
  const filter = { ...march, search: ' Ahmad ', kategori: 'Berat', status, kamar: 'Al-Fatih 1' }
  expect(violationQuery(filter, 2)).toEqual({
    page: 2,
    limit: 20,
    search: 'Ahmad',
    kategori: 'Berat',
    status: 'belum',
    from: '2026-03-01',
    to: '2026-03-31',
  })
  const nothing = { search: null, kategori: null, status: null, from: null, to: null }
  expect(violationQuery({ ...march, dateFrom: null, dateTo: null }, 1)).toMatchObject(nothing)
  expect(violationQuery({ ...march, status: 'Sudah Disanksi' }, 1).status).toBe('sudah')
})

test.each([
  [
    { success: true, data: [{}, {}] },
    { rows: [{}, {}], total: 2, pageCount: 1 },
  ],
  [
    { success: true, data: [{}], stats: { belum: 1 }, pagination: { total: '45', totalPages: 3 } },
    { rows: [{}], total: 45, pageCount: 3, summary: { belum: 1 } },
  ],
  [{ success: true }, { rows: [], total: 0, pageCount: 1 }],
  [{ success: 'true', data: [] }, null],
  [[], null],
])('an answer about violations %#', (answer, read) => {
  expect(readViolationAnswer(answer)).toEqual(read)
})

test('a sanction is done when the school says "sudah", and a room filter hides records without a room', () => {
  const done = ['SUDAH', 'selesai', null].map(sanctionStatus => readViolation({ sanctionStatus }).isDone)
  expect(done).toEqual([true, false, false])
  const rooms = [{ studentKamar: 'Al-Fatih 1' }, {}].map(row =>
    isOfPlace(readViolation(row), { ...march, kamar: 'al-fatih' }),
  )
  expect(rooms).toEqual([true, false])
})

test.each([
  ['the organiser', { penyelenggara: 'Kementerian Agama' }, { search: 'agama' }, true],
  ['nobody of that name', { siswaName: 'Ahmad' }, { search: 'agama' }, false],
  ['a row without a room', {}, { kamar: 'al-fatih', kelas: 'vii a' }, true],
  ['another room', { kamar: 'Khadijah 1' }, { kamar: 'al-fatih' }, false],
  ['the level', { tingkat: 'Provinsi' }, { kategori: 'nasional' }, false],
  ['the rank', { kategoriJuara: 'Juara 1' }, { status: 'juara 1' }, true],
  ['the last second of the month', { tanggalPrestasi: '2026-03-31T23:59:59' }, {}, true],
  ['the first day of the next', { tanggalPrestasi: '2026-04-01' }, {}, false],
  ['an unreadable date', { tanggalPrestasi: 'kemarin' }, {}, true],
])('achievements by %s', (_what, row, wanted, passes) => {
  expect(matchesPrestasiFilter(readAchievement(row), { ...march, ...wanted })).toBe(passes)
})
