import { type JsonMap, textOr, valueIn } from '@/core/json'
import { parseAmount } from '@/core/numbers'

/** One sale, as the school lists it. */
export interface PosTransactionModel {
  readonly shiftId: unknown
  /** May be empty. */
  readonly transactionNumber: string
  /** A date in ISO 8601, as it came; may be empty. */
  readonly transactionTime: string
  readonly description: string
  /** None when the school reports a credit only. */
  readonly debit: number | null
  readonly credit: number
  readonly studentName: string
  readonly studentNis: string
  readonly merchantName: string
  readonly typeName: string
}

/** What tells it apart from the others of a list. */
export const saleId = (sale: PosTransactionModel): string => sale.transactionNumber || JSON.stringify(sale)

export function readPosTransaction(row: JsonMap): PosTransactionModel {
  const debit = valueIn(row, 'debit')
  return {
    shiftId: row.shiftId,
    transactionNumber: textOr(row.transactionNumber, ''),
    transactionTime: textOr(row.transactionTime, ''),
    description: textOr(row.description, 'Pembayaran'),
    debit: debit === null ? null : parseAmount(debit),
    credit: parseAmount(row.credit),
    studentName: textOr(row.studentName),
    studentNis: textOr(row.studentNis),
    merchantName: textOr(row.merchantName, 'Merchant'),
    typeName: textOr(row.typeName, 'POS'),
  }
}
