import { expect, test } from 'vitest'
import { AbsensiModel, SantriModel } from '@/core/database'
import { sample } from '@/core/database/testing'
import { attendedSantriIds, backfillNames, dedupeAttendanceRecords } from '.'

const at = (clock: string) => new Date(`2026-03-05T${clock}+07:00`)

const row = (localId: string, values: Partial<AbsensiModel> = {}) =>
  sample(AbsensiModel, {
    localId,
    santriServerId: 'S1',
    namaSantri: 'Ahmad Fauzan',
    namaKamar: 'A1',
    kegiatanServerId: 'K1',
    namaKegiatan: 'Subuh',
    waktuScan: at('05:00'),
    status: 'Hadir',
    createdAt: at('05:00'),
    synced: false,
    ...values,
  })

test.each([
  ['the school has confirmed', row('a'), row('b', { synced: true, waktuScan: at('04:00') })],
  ['is newer, of two waiting ones', row('a'), row('b', { waktuScan: at('05:01') })],
  ['has a name', row('a', { namaSantri: ' ', synced: true }), row('b', { waktuScan: at('04:00') })],
])('of two rows the later listed one wins when it %s', (_why, first, second) => {
  expect(dedupeAttendanceRecords([first, second])).toEqual([second])
})

test('a row that tells that the student came wins over every other, in any order', () => {
  const alpa = row('a', { status: 'Alpa', synced: true, waktuScan: at('06:00') })
  const late = row('b', { status: 'Terlambat', namaSantri: '' })
  expect(dedupeAttendanceRecords([alpa, late])).toEqual([late])
  expect(dedupeAttendanceRecords([late, alpa])).toEqual([late])
})

test('rows of other activities and rows without a student stay apart, the newest first', () => {
  const rows = [
    row('a', { waktuScan: at('04:00') }),
    row('b', { kegiatanServerId: 'K2' }),
    row('c', { santriServerId: '', waktuScan: at('06:00') }),
    row('d', { santriServerId: ' ', waktuScan: at('07:00'), status: 'Izin' }),
  ]
  expect(dedupeAttendanceRecords(rows).map(each => each.localId)).toEqual(['d', 'c', 'b', 'a'])
  expect(dedupeAttendanceRecords(rows, true).map(each => each.localId)).toEqual(['c', 'b', 'a'])
})

test("the photo taken here is kept when the school's copy replaces the record", () => {
  const [kept] = dedupeAttendanceRecords([row('a', { faceSnapshot: 'photo' }), row('b', { synced: true })])
  expect(kept).toMatchObject({ localId: 'b', faceSnapshot: 'photo' })
})

test('only students who came to this activity have attended it, not those whom the server marked absent', () => {
  const rows = [
    row('a', { santriServerId: 'S1' }),
    row('b', { santriServerId: 'S2', status: 'Terlambat' }),
    row('c', { santriServerId: 'S3', status: 'Alpa' }),
    row('d', { santriServerId: 'S4', kegiatanServerId: 'K2' }),
    row('e', { santriServerId: '' }),
  ]
  expect(attendedSantriIds(rows, 'K1')).toEqual(new Set(['S1', 'S2']))
})

test('a row without a name gets the name of its student', () => {
  const student = { serverId: 'S1', noInduk: '1', nama: 'Ahmad', kelas: '', kamar: 'B2', status: 'aktif' }
  const rows = [row('a'), row('b', { namaSantri: ' ' }), row('c', { namaSantri: '', namaKamar: '' })]
  const named = backfillNames(rows, [SantriModel.create(student)])
  expect(named.map(each => [each.namaSantri, each.namaKamar])).toEqual([
    ['Ahmad Fauzan', 'A1'],
    ['Ahmad', 'A1'],
    ['Ahmad', 'B2'],
  ])
})
