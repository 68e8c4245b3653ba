import { ApiException, type SchoolApi } from '@/core/api/contract'
import { apiPath } from '@/core/api/path'
import { isJsonMap, type JsonMap, mapsIn, textOr } from '@/core/json'
import { parseAmount } from '@/core/numbers'
import { type PosTransactionModel, readPosTransaction } from './pos-transaction'

/** Sent back as it came. */
type Id = string | number

export interface MerchantModel {
  readonly id: Id
  /** May be empty. */
  readonly merchantName: string
  readonly merchantCategory: string
  readonly balance: number
}

export interface MerchantShiftModel {
  readonly id: Id
  readonly cashierName: string
  readonly openingCash: number
  readonly salesAmount: number
}

type Ask = Pick<SchoolApi, 'apiGet'>
type Tell = Pick<SchoolApi, 'apiPost'>

export async function fetchMerchants(api: Ask, signal: AbortSignal): Promise<readonly MerchantModel[]> {
  return mapsIn(await api.apiGet('merchants', { signal })).map(readMerchant)
}

export async function fetchMerchant(api: Ask, id: Id, signal: AbortSignal): Promise<MerchantModel | null> {
  const reply = await api.apiGet(apiPath`merchants/${id}`, { signal })
  return isJsonMap(reply) ? readMerchant(reply) : null
}

/** None when the merchant has no open shift. Only an answer says so: anything else fails. */
export async function fetchActiveShift(
  api: Ask,
  merchantId: Id,
  signal: AbortSignal,
): Promise<MerchantShiftModel | null> {
  try {
    const reply = await api.apiGet(apiPath`merchant-shifts/active/${merchantId}`, { signal })
    return isJsonMap(reply) && Object.keys(reply).length > 0 ? readShift(reply) : null
  } catch (error) {
    if (!(error instanceof ApiException) || error.statusCode !== 404) throw error
    console.debug(`ℹ️ Tidak ada shift aktif untuk merchant ${merchantId}: ${error}`)
    return null
  }
}

/** None when the answer is no list. */
export async function fetchMerchantTransactions(
  api: Ask,
  merchantId: Id,
  signal: AbortSignal,
): Promise<readonly PosTransactionModel[] | null> {
  const reply = await api.apiGet(apiPath`merchants/${merchantId}/transactions`, { signal })
  return Array.isArray(reply) ? mapsIn(reply).map(readPosTransaction) : null
}

/** Whether the school has opened it. */
export async function openShift(
  api: Tell,
  shift: { merchantId: Id; cashierName: string; openingCash: number },
): Promise<boolean> {
  const reply = await api.apiPost('merchant-shifts/open', shift)
  return reply === null || (isJsonMap(reply) && (reply.id ?? null) !== null)
}

export async function closeShift(api: Tell, shiftId: Id, closingCash: number): Promise<true> {
  await api.apiPost(apiPath`merchant-shifts/${shiftId}/close`, { closingCash })
  return true
}

const readMerchant = (map: JsonMap): MerchantModel => ({
  id: map.id as Id,
  merchantName: textOr(map.merchantName, ''),
  merchantCategory: textOr(map.merchantCategory, 'KANTIN').toUpperCase(),
  balance: parseAmount(map.balance),
})

const readShift = (map: JsonMap): MerchantShiftModel => ({
  id: map.id as Id,
  cashierName: textOr(map.cashierName, 'Kasir'),
  openingCash: parseAmount(map.openingCash),
  salesAmount: parseAmount(map.salesAmount),
})
