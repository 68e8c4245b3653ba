import { expect, test } from 'vitest'
import {
  filterMutasi,
  hitungTotalMutasi,
  isFilterAktif,
  isMutasiMasuk,
  noFilter,
  readSavings,
} from './mutasi'

const now = new Date('2026-08-15T00:30:00+07:00')
const mutationsOf = (...mutasi: unknown[]) => readSavings({ tabungan: { mutasi } }).mutations

test.each([
  [100, 0, true],
  [0, 100, false],
  [50, 50, true],
  [0, 0, false],
  ['1.500', '1.000,50', true],
])('credit %j and debit %j: incoming %j', (credit, debit, isIncoming) => {
  expect(mutationsOf({ credit, debit }).map(isMutasiMasuk)).toEqual([isIncoming])
})

test('a search finds descriptions and numbers, and totals count what comes in and goes out', () => {
  const mutations = mutationsOf(
    { description: 'Setoran Wali', credit: '200.000' },
    { transaction_number: 'TRX-WALI-7', debit: 15_000.4 },
    { description: 'Belanja kantin', debit: 3_000 },
    'no object',
  )
  const found = filterMutasi(mutations, { search: ' wali ' }, now)
  expect(hitungTotalMutasi(found)).toEqual({ countMasuk: 1, masuk: 200_000, countKeluar: 1, keluar: 15_000 })
  expect(filterMutasi(mutations, { search: 'wali', jenis: 'keluar' }, now)).toEqual([mutations[1]])
  expect(isFilterAktif({ ...noFilter, search: '  ' })).toBe(false)
  expect(isFilterAktif({ ...noFilter, jenis: 'masuk' })).toBe(true)
})

test.each([
  [undefined, null],
  [{ account: [] }, null],
  [
    { account: { account_number: 77, current_balance: '185.000', is_locked: 'true', lock_reason: null } },
    { accountNumber: '77', currentBalance: 185_000, isLocked: false, lockReason: '' },
  ],
])('the account in %j', (tabungan, account) => {
  expect(readSavings({ tabungan }).account).toEqual(account)
})
