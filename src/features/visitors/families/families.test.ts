import { expect, test } from 'vitest'
import { readWaliRfid } from '../records'
import { filterWaliFamilies, normalizePhone, shownAddress, shownNik, waliStats } from './families'

const families = [
  { id: 'a1', nama: 'Bambang Fauzan', phone: '0812-3456 789', rfidAyah: ' ', alamat: '-' },
  { id: 'b2', nama: 'Siti', noKk: '33-7401', rfidAyah: '', anak: [{ id: 's1', nisList: [24001, ''] }] },
  { id: 'c3', nama: 'Umar', status: 'aktif', anak: [{ id: 's1' }, { alamat: '-' }, { alamat: ' Bantul ' }] },
].map(readWaliRfid)
const [bambang, siti, umar] = families as [(typeof families)[0], (typeof families)[0], (typeof families)[0]]

test.each([
  ['all', '', 'a1 b2 c3'],
  ['registered', '', 'a1'],
  ['unregistered', '', 'b2 c3'],
  ['all', ' +62 812-3456-78 ', 'a1'],
  ['all', '628123456789', 'a1'],
  ['all', '234', 'a1'],
  ['all', 'bambangfauzan', 'a1'],
  ['all', '337401', 'b2'],
  ['all', '33 74-01', 'b2'],
  ['all', '24001', 'b2'],
  ['all', 'BANTUL', 'c3'],
  ['unregistered', 'bambang', ''],
  ['all', '-', 'a1 b2 c3'],
  ['all', '/', ''],
  ['all', 'aktif', ''],
  ['all', 's1', ''],
] as const)('of %s families "%s" finds %j', (filter, search, found) => {
  expect(
    filterWaliFamilies(families, filter, search)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(found)
})

test('only a whole telephone number has a country code', () => {
  expect(['6281234567', '628123456', '+62 (812) 345-678'].map(normalizePhone)).toEqual([
    '081234567',
    '628123456',
    '0812345678',
  ])
})

test('missing details of a family are taken from its children, and each child counts once', () => {
  expect(families.map(shownAddress)).toEqual(['', '', ' Bantul '])
  expect(shownAddress({ ...bambang, alamat: ' Sleman ' })).toBe('Sleman')
  const child = readWaliRfid({ anak: [{ nikSantri: 3 }] })
  expect([shownNik(child), shownNik({ ...child, nikIbu: '2' }), shownNik(umar)]).toEqual(['3', '2', ''])
  expect(waliStats([bambang, siti, umar])).toBe('Wali: 3 · Terekam: 1 · Santri: 2')
})
