import { expect, test } from 'vitest'
import { billingMonthName, filterBills, filterPayments, mapBillStatus, readBills } from './bills'

test.each([
  [' paid ', 'LUNAS'],
  ['WAIVED', 'LUNAS'],
  ['Partial', 'CICILAN'],
  ['UNPAID', 'BELUM_LUNAS'],
  ['lunas', 'BELUM_LUNAS'],
  [null, 'BELUM_LUNAS'],
])('status %j is %s', (status, shown) => {
  expect(mapBillStatus({ status })).toBe(shown)
})

test.each([
  [3, 'Maret'],
  ['03', 'Maret'],
  [13, ''],
  [0, ''],
  ['2026-03', ''],
  [undefined, ''],
])('billing month %j is %j', (value, name) => {
  expect(billingMonthName(value)).toBe(name)
})

const paid = { status: 'PAID', paid_amount: 100_000, scholarship_amount: 20_000 }
/** By a scholarship: nothing is left to pay, though nobody has paid. */
const covered = { status: 'UNPAID', scholarship_amount: 20_000, remaining_amount: 0 }
const open = { status: 'PARTIAL', paid_amount: '50.000', remaining_amount: '70.000' }

test.each([
  [{ statusLunas: false, sisaTagihan: 0 }, [], false],
  [{ statusLunas: false, sisaTagihan: 0 }, [paid], true],
  [{ statusLunas: false, sisaTagihan: 0 }, [covered], true],
  [{ statusLunas: true, sisaTagihan: '50.000' }, [paid], true],
  [{ statusLunas: 'true', sisaTagihan: 50_000 }, [paid], false],
  [{ statusLunas: true, sisaTagihan: 0 }, [paid, open], false],
  [null, [paid], true],
  [null, 'nothing', false],
])('the summary %j with the bills %j is settled: %j', (ringkasan, daftar, isSettled) => {
  expect(readBills({ tagihan: { ringkasan, daftar } }).summary.isSettled).toBe(isSettled)
})

test('figures that the school leaves out are added up from the bills', () => {
  const summaryOf = (ringkasan?: object) =>
    readBills({ tagihan: { ringkasan, daftar: [paid, open] } }).summary
  const figures = { sisaTagihan: 70_000, totalDibayar: 150_000, totalPotonganBeasiswa: 20_000 }
  expect(summaryOf()).toEqual({ ...figures, isSettled: false })
  expect(summaryOf({ sisaTagihan: 90_000 })).toMatchObject({ ...figures, sisaTagihan: 90_000 })
})

test('bills are found by text and status, payments by text, in the order that the school sends', () => {
  const { bills, payments } = readBills({
    tagihan: {
      daftar: [
        'no object',
        { category_name: 'SPP', invoice_number: 'inv-7', status: 'PAID', billing_month: 3 },
        {
          category_name: 'Syahriyah',
          invoice_number: 'inv-8',
          status: 'PARTIAL',
          academic_year_name: ' 2025/2026 ',
        },
      ],
      pembayaran: [{ receipt_number: 'KW-1' }, { receipt_number: 'KW-2', payment_method: 'Tunai' }],
    },
  })
  const [spp, syahriyah] = bills
  expect(bills.map(({ subtitle }) => subtitle)).toEqual(['Maret', '2025/2026'])
  expect(filterBills(bills, '', null)).toEqual([spp, syahriyah])
  expect(filterBills(bills, ' INV-7 ', null)).toEqual([spp])
  expect(filterBills(bills, 'spp inv', null)).toEqual([spp])
  expect(filterBills(bills, 'maret', null)).toEqual([])
  expect(filterBills(bills, '', 'CICILAN')).toEqual([syahriyah])
  expect(filterBills(bills, 'spp', 'CICILAN')).toEqual([])
  expect(filterPayments('tunai', payments)).toEqual([payments[1]])
})
