import { SAME_RECORD_MS } from '@/core/api/record-keys'
import { MINUTE, readInstant } from '@/core/time'
import { type CartEntry, isSameCart } from '../cart'
import type { CardHolderInfo, Sale } from '../payment/payment'
import type { PosTransactionModel } from '../pos-transaction'

/** How far the device's clock may be ahead of the school's. */
const CLOCKS_DIFFER_MS = 5 * MINUTE

type Sales = readonly PosTransactionModel[]

/** A payment for which no answer has told whether it was made. Its goods still lie in the cart. */
export interface UncertainPayment {
  readonly sale: Sale
  /** Whose card was held to the device. */
  readonly holder: CardHolderInfo
  readonly cardUid: string
  /** What the payment was for, as far as it still lies in the cart. */
  readonly goods: readonly CartEntry[]
  /**
   * When "Bayar" was first pressed for these goods. To the school, all requests with the same occasion are one payment.
   */
  readonly occasion: Date
  /** The transaction numbers of the merchant's sales before that; null when the school had not listed them yet. */
  readonly numbersBefore: ReadonlySet<string> | null
  /** The school has answered with an error, so it is no longer working on the request. */
  readonly isOver: boolean
  /** The merchant's sales as the school has listed them since. */
  readonly salesSince: Sales | null
}

/** Whether the school lists the payment by now. In doubt it says no, because a student may buy the same thing twice. */
export function isMade({ sale, holder, occasion, numbersBefore, salesSince }: UncertainPayment): boolean {
  return (salesSince ?? []).some(listed => {
    const { studentNis, transactionNumber, transactionTime } = listed
    if (studentNis !== holder.nis || !isOf(listed, sale.total)) return false
    if (numbersBefore && transactionNumber) return !numbersBefore.has(transactionNumber)
    return Number(readInstant(transactionTime)) > occasion.getTime() - CLOCKS_DIFFER_MS
  })
}

/**
 * Whether the sale would charge the same goods at the same price, and so soon that the school still takes it for the
 * same payment.
 */
export const isSameSale = (
  { goods, sale, occasion }: UncertainPayment,
  cart: readonly CartEntry[],
  next: Sale,
): boolean =>
  isSameCart(cart, goods) &&
  sale.total === next.total &&
  sale.merchant.id === next.merchant.id &&
  Date.now() - occasion.getTime() < SAME_RECORD_MS

/**
 * Whether the next "Bayar" for the same goods repeats the `earlier` payment. Then it is sent with the same key, and the
 * school charges only once, however many requests it receives.
 *
 * | what happened before                                 | the next request is                             |
 * |------------------------------------------------------|-------------------------------------------------|
 * | nothing, or the school has refused the payment       | a new payment                                   |
 * | at least one request is still without a clear answer | the same payment                                |
 * | one request, and the school answered with an error   | the same payment, which is now carried out      |
 * | several requests, and each time an error             | a new one, unless the school's sales may list it |
 *
 * The last line is for schools that repeat the same error for as long as they know the key.
 */
export const isSamePayment = (earlier: readonly UncertainPayment[]): boolean =>
  earlier.length === 1 || earlier.some(payment => !isUnmade(payment))

/** Whether the payment was surely not made. In doubt it says no: any unknown sale of the same amount may be it. */
function isUnmade({ sale, numbersBefore, isOver, salesSince }: UncertainPayment): boolean {
  const mayBeIt = (listed: PosTransactionModel) =>
    isOf(listed, sale.total) && !numbersBefore?.has(listed.transactionNumber)
  return isOver && salesSince !== null && !salesSince.some(mayBeIt)
}

const isOf = ({ debit, credit }: PosTransactionModel, total: number) => debit === total || credit === total
