import { expect, test, vi } from 'vitest'
import { ApiException } from '@/core/api/contract'
import { formatTransactionTime, loadPosTransactions, startDateOf } from './pos-transactions'

test.each([
  ['Semua', null],
  ['Hari Ini', '2026-03-03T00:00:00.000'],
  ['7 Hari', '2026-02-24T00:00:00.000'],
  ['30 Hari', '2026-02-01T00:00:00.000'],
] as const)('"%s" begins at %s', (period, start) => {
  expect(startDateOf(period, new Date('2026-03-03T00:10:00+07:00'))).toBe(start)
})

test('an answer that is no list gives no sales, and a failure tells its reason', async () => {
  const { signal } = new AbortController()
  const query = { search: 'ani', period: 'Semua' } as const
  const apiGet = vi.fn(async (): Promise<unknown> => ({}))
  expect(await loadPosTransactions({ apiGet }, query, signal)).toEqual([])
  const queryParameters = { search: 'ani', startDate: null }
  expect(apiGet).toHaveBeenCalledWith('pos/transactions', { queryParameters, signal })
  apiGet.mockRejectedValue(new ApiException('Rusak.', 500))
  await expect(loadPosTransactions({ apiGet }, query, signal)).rejects.toThrow(
    'Gagal memuat transaksi: Rusak.',
  )
})

test('times are shown in the school’s time zone, and unreadable ones as they came', () => {
  expect(formatTransactionTime('2026-08-04T20:30:00Z')).toBe('05 Agu 2026, 03:30')
  expect(formatTransactionTime('kemarin')).toBe('kemarin')
})
