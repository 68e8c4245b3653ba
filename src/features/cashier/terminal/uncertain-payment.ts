import { MINUTE, readInstant } from '@/core/time'
import type { CartEntry } from '../cart'
import type { CardHolderInfo, Sale } from '../payment/payment'
import type { PosTransactionModel } from '../pos-transaction'

/** How far the device's clock may be ahead of the school's. */
const CLOCKS_DIFFER_MS = 5 * MINUTE

type Sales = readonly PosTransactionModel[]

/** A request for money of which no answer has told whether it was carried out. Its goods still lie in the cart. */
export interface UncertainPayment {
  readonly sale: Sale
  /** Whose card was held to the device. */
  readonly holder: CardHolderInfo
  /** The whole cart, as it was. While nobody touches it, "Bayar" is about the same goods. */
  readonly goods: readonly CartEntry[]
  /** When these goods were first to be paid: what belongs to one occasion is one payment to the school. */
  readonly occasion: Date
  /** The numbers of the merchant's sales before that; null when no list had come yet. */
  readonly numbersBefore: ReadonlySet<string> | null
  /** Whether the school has broken down at the request, and is no longer at it. */
  readonly isOver: boolean
  /** The merchant's sales as the school has listed them since. */
  readonly salesSince: Sales | null
}

/** Whether the school lists it by now. In doubt it says no: a student may buy the same thing twice. */
export function isMade({ sale, holder, occasion, numbersBefore, salesSince }: UncertainPayment): boolean {
  return (salesSince ?? []).some(listed => {
    const { studentNis, transactionNumber, transactionTime } = listed
    if (studentNis !== holder.nis || !isOf(listed, sale.total)) return false
    if (numbersBefore && transactionNumber) return !numbersBefore.has(transactionNumber)
    return Number(readInstant(transactionTime)) > occasion.getTime() - CLOCKS_DIFFER_MS
  })
}

/**
 * Whether "Bayar" for the same goods means the payment that was asked for before. Then the school, which knows it by its
 * key, makes one of all requests.
 *
 * | it was asked for …                           | the next request is                             |
 * |----------------------------------------------|-------------------------------------------------|
 * | never, or the school has refused it          | a new payment                                   |
 * | without an answer, or it "is being made"     | the same one, whatever was answered before or after |
 * | once, and the school broke down              | the same one: now it is carried out             |
 * | again, and the school broke down each time   | a new one, unless its sales may hold the first  |
 *
 * The last line is for schools that repeat their error for as long as they know the key.
 */
export const isSamePayment = (earlier: readonly UncertainPayment[]): boolean =>
  earlier.length === 1 || earlier.some(payment => !isUnmade(payment))

/** In doubt it says no, so it heeds the amount alone, and a sale without a number may be any. */
function isUnmade({ sale, numbersBefore, isOver, salesSince }: UncertainPayment): boolean {
  const mayBeIt = (listed: PosTransactionModel) =>
    isOf(listed, sale.total) && !numbersBefore?.has(listed.transactionNumber)
  return isOver && salesSince !== null && !salesSince.some(mayBeIt)
}

const isOf = ({ debit, credit }: PosTransactionModel, total: number) => debit === total || credit === total
