import { expect, test, vi } from 'vitest'
import { ApiException } from '@/core/api/contract'
import { payWithCard, type Sale } from './payment'

const merchant = { id: 7, merchantName: 'Kantin', merchantCategory: 'KANTIN', balance: 0 }
const sale: Sale = { lines: [], total: 23_000, merchant, shiftId: 's1' }
const known = { found: true, namaLengkap: 'Ahmad', nis: '240001', currentBalance: '185.000' }

/** A school that answers the question about the card, and then the payment. */
async function pay(card: unknown, payment: unknown = { success: true }) {
  const answer = (reply: unknown) => {
    if (reply instanceof Error) throw reply
    return reply
  }
  const apiPost = vi.fn(async (path: string, ..._more: unknown[]) =>
    answer(path === 'pos/payment' ? payment : card),
  )
  return { outcome: await payWithCard({ apiPost }, sale, '04123456', '123456'), calls: apiPost.mock.calls }
}

test('the card travels as its number, and the receipt tells what the school has answered', async () => {
  const { outcome, calls } = await pay(known, {
    success: true,
    transactionNumber: 'T1',
    balanceAfter: 162_000,
  })
  expect(calls).toEqual([
    ['pos/verify-rfid', { rfidUid: '1446253060', merchantId: 7 }],
    ['pos/payment', { rfidUid: '1446253060', pin: '123456', merchantId: 7, amount: 23_000, shiftId: 's1' }],
  ])
  const holder = { namaLengkap: 'Ahmad', nis: '240001', currentBalance: 185_000 }
  expect(outcome).toEqual({
    kind: 'paid',
    receipt: { transactionNumber: 'T1', holder, balanceAfter: 162_000 },
  })
})

const failed = (reason: string) => ({ kind: 'failed', reason })
const blocked = { ...known, isBlocked: true }

test.each([
  ['an unknown card', { found: false }, failed('Kartu RFID tidak terdaftar atau bermasalah.')],
  ['a card with a reason', { found: false, message: 'Kartu hilang.' }, failed('Kartu hilang.')],
  ['a blocked card', blocked, failed('Kartu RFID terblokir. Hubungi bendahara.')],
  ['no network', new ApiException('Tidak ada internet.'), failed('Tidak ada internet.')],
])('%s is not charged', async (_what, card, expected) => {
  const { outcome, calls } = await pay(card)
  expect(outcome).toEqual(expected)
  expect(calls).toHaveLength(1)
})

test.each([
  ['a refusal', { success: false, message: 'PIN salah.' }, failed('PIN salah.')],
  ['a refusal without a reason', {}, failed('Transaksi pembayaran gagal.')],
  ['a 4xx', new ApiException('Tidak sah.', 422), failed('Tidak sah.')],
  ['no answer', new ApiException('Waktu habis.'), { kind: 'unknown' }],
  ['an empty answer', null, { kind: 'unknown' }],
  ['a 5xx', new ApiException('Rusak.', 502), { kind: 'unknown' }],
])('after %s the payment is told as %s, and not sent again', async (_what, payment, expected) => {
  const { outcome, calls } = await pay(known, payment)
  expect(outcome).toEqual(expected)
  expect(calls).toHaveLength(2)
})
