import { expect, test } from 'vitest'
import { IzinKeluarModel } from '@/core/database'
import { sample } from '@/core/database/testing'
import {
  durationText,
  estimateReturnTime,
  extendedReturnTime,
  hasActiveIzinKeluar,
  isLate,
  visibleIzinKeluar,
} from './rules'

const at = (clock: string) => new Date(`2026-03-${clock}+07:00`)

const permit = (studentName: string, values: Partial<IzinKeluarModel> = {}) =>
  sample(IzinKeluarModel, {
    localId: studentName,
    userId: 'satpam',
    studentName,
    studentKamar: 'Al-Fatih 2',
    reason: 'Berobat',
    exitTime: at('03T10:00'),
    estimatedReturnTime: at('03T12:00'),
    status: 'keluar',
    createdAt: at('03T10:00'),
    synced: true,
    ...values,
  })

test.each([
  ['03T10:00', 300, '03T15:00'],
  ['03T22:30', 120, '03T23:59'],
  ['03T21:59', 120, '03T23:59'],
  ['03T23:59', 30, '03T23:59:59'],
  ['03T23:59:40', 30, '03T23:59:59'],
  // In London it is still the day before.
  ['03T01:00', 60, '03T02:00'],
])('a student who goes out at %s for %i minutes has to be back at %s', (now, minutes, back) => {
  expect(estimateReturnTime(at(now), minutes)).toEqual(at(back))
})

test.each([
  ['03T12:00', 60, '03T13:00'],
  ['03T23:30', 30, '03T23:59'],
  ['03T23:59', 120, '03T23:59'],
  ['03T23:59:59', 30, '03T23:59:59'],
])('%s and %i minutes more is %s', (agreed, minutes, back) => {
  expect(extendedReturnTime(at(agreed), minutes)).toEqual(at(back))
})

test('a student who is out cannot go out again, found by identifier or else by name', () => {
  const ahmad = { serverId: ' siswa-1 ', nama: 'Ahmad Fauzan' }
  const isOut = (...permits: IzinKeluarModel[]) => hasActiveIzinKeluar(permits, ahmad)
  expect(isOut(permit('Siapa', { studentId: 'siswa-1' }))).toBe(true)
  expect(isOut(permit(' AHMAD fauzan '))).toBe(true)
  expect(isOut(permit('Ahmad Fauzan', { studentId: 'siswa-2' }))).toBe(false)
  expect(isOut(permit('Ahmad Fauzan', { status: 'kembali' }))).toBe(false)
  expect(hasActiveIzinKeluar([permit('Ahmad Fauzan')], null)).toBe(false)
})

test('a permit is late from the moment after it was due until the student is back', () => {
  const late = (now: string, status = 'keluar') => isLate(permit('Ahmad', { status }), at(now))
  expect([late('03T12:00'), late('03T12:00:01'), late('04T12:00', 'kembali')]).toEqual([false, true, false])
})

test('filter and search narrow the list, which begins with the students who are out', () => {
  const permits = {
    active: [permit('Budi', { reason: 'Ke ATM' }), permit('Citra')],
    returned: [permit('Ahmad', { status: 'kembali', studentKamar: 'Khadijah 1' })],
  }
  const names = (...how: Parameters<typeof visibleIzinKeluar> extends [unknown, ...infer R] ? R : never) =>
    visibleIzinKeluar(permits, ...how).map(({ studentName }) => studentName)
  expect(names('ALL', ' ')).toEqual(['Budi', 'Citra', 'Ahmad'])
  expect(names('AKTIF', '')).toEqual(['Budi', 'Citra'])
  expect(names('SELESAI', '')).toEqual(['Ahmad'])
  expect([names('ALL', ' atm '), names('ALL', 'KHADIJAH'), names('AKTIF', 'ahmad')]).toEqual([
    ['Budi'],
    ['Ahmad'],
    [],
  ])
})

test('durations are told in hours and minutes', () => {
  expect([30, 60, 90, 300].map(durationText)).toEqual(['30 Menit', '1 Jam', '1 Jam 30 Menit', '5 Jam'])
})
