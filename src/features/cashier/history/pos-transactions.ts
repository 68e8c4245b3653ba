import { ApiException, apiErrorText, type SchoolApi } from '@/core/api/contract'
import { mapsIn } from '@/core/json'
import { formatDateText, formatYmd, toWib } from '@/core/time'
import { type PosTransactionModel, readPosTransaction } from '../pos-transaction'

/** How many days before today a period begins; "Semua" has no beginning. */
const periodDays = { Semua: null, 'Hari Ini': 0, '7 Hari': 7, '30 Hari': 30 } as const

export type Period = keyof typeof periodDays
export const periods = Object.keys(periodDays) as Period[]

export interface TransactionQuery {
  readonly search: string
  readonly period: Period
}

/** The school reads the start as its own time, so it names no zone. */
export function startDateOf(period: Period, now: Date): string | null {
  const days = periodDays[period]
  return days === null ? null : `${formatYmd(toWib(now).plusDays(-days))}T00:00:00.000`
}

export async function loadPosTransactions(
  api: Pick<SchoolApi, 'apiGet'>,
  { search, period }: TransactionQuery,
  signal: AbortSignal,
): Promise<readonly PosTransactionModel[]> {
  const queryParameters = { search: search || null, startDate: startDateOf(period, new Date()) }
  try {
    return mapsIn(await api.apiGet('pos/transactions', { queryParameters, signal })).map(readPosTransaction)
  } catch (error) {
    throw new ApiException(`Gagal memuat transaksi: ${apiErrorText(error)}`)
  }
}

export const formatTransactionTime = (text: string): string => formatDateText(text, 'dd MMM yyyy, HH:mm')
