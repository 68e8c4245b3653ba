/*
 * Runs the directory filter, the menu entries and the initials on five sample students whose
 * statuses are spelled differently on purpose. The expected lists fix the order as well, because
 * filtering keeps the order of the input.
 */
import { expect, test } from 'vitest'
import { SantriModel } from '@/core/database'
import { applyDirectoryFilters, atOpening, choicesOf, statusMenuEntries } from './filter'
import { santriInitials } from './helpers'

const student = (nama: string, status: string, more: Partial<SantriModel> = {}) =>
  SantriModel.create({
    ...{
      serverId: nama,
      noInduk: '240001',
      nama,
      kamar: '-',
      kelas: 'VII A',
      status,
      updatedAt: new Date(0),
    },
    ...more,
  } as never)

const students = [
  student('Siti Nur', 'AKTIF', { kamar: 'Al-Fatih 1' }),
  student('Budi', 'aktif ', { noInduk: '250007' }),
  student('Citra', 'nonaktif'),
  student('Dewi', 'Non_Aktif'),
  student('Eka', 'alumni'),
]
/**
 * Each case starts from the opening filter, so "Aktif" applies unless the change replaces it.
 */
const found = (change: Partial<typeof atOpening>) =>
  applyDirectoryFilters(students, { ...atOpening, ...change }).map(({ nama }) => nama)

test('students are found by a part of the name or number, whatever way their status is written', () => {
  expect(found({})).toEqual(['Siti Nur', 'Budi'])
  expect(found({ search: ' NUR ' })).toEqual(['Siti Nur'])
  expect(found({ search: '2500' })).toEqual(['Budi'])
  expect(found({ selectedStatus: 'Non-Aktif' })).toEqual(['Citra', 'Dewi'])
  // With the status set to null, the room alone decides.
  expect(found({ selectedStatus: null, selectedKamar: 'Al-Fatih 1' })).toEqual(['Siti Nur'])
})

test('the menus offer what there is', () => {
  // The four usual statuses are listed even when their count is 0.
  expect(statusMenuEntries(students).map(({ label, count }) => `${label} ${count}`)).toEqual([
    'Aktif 2',
    'Boyong 0',
    'Non-Aktif 2',
    'Pindah 0',
    'Non_aktif 2',
    'Alumni 1',
  ])
  // The plain sort compares character codes, so the capital in "B 2" comes before "b 1".
  expect(choicesOf(['b 1', '-', '', 'B 2', 'b 1'])).toEqual(['B 2', 'b 1'])
})

test.each([
  ['siti nur aisyah', 'SN'],
  [' Budi ', 'BU'],
  ['a', 'A'],
  ['', '?'],
])('the initials of %j are %s', (name, initials) => {
  expect(santriInitials(name)).toBe(initials)
})
