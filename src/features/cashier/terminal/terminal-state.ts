import { notYetShown, type Shown } from '@/core/state'
import { type CartEntry, type CartLine, cartLines, cartTotal } from '../cart'
import { builtInCatalogue, type KatalogItem } from '../catalogue'
import type { MerchantModel, MerchantShiftModel } from '../merchants'
import type { Sale } from '../payment/payment'
import type { PosTransactionModel } from '../pos-transaction'

/** People tap twice. A second tap within this time belongs to the first. */
export const SECOND_TAP_MS = 1000

export type TerminalTab = 'katalog' | 'input' | 'riwayat'

/** "unknown" is not "none": the school has not answered, and a shift may well be open. */
export type ActiveShift =
  | { readonly stage: 'loading' | 'none' }
  | { readonly stage: 'unknown'; readonly reason: string }
  | { readonly stage: 'open'; readonly shift: MerchantShiftModel }

export interface KasirPosState {
  readonly merchants: Shown<readonly MerchantModel[]>
  readonly activeMerchant: MerchantModel | null
  readonly activeShift: ActiveShift
  /** All of the merchant's, not only those of the shift. */
  readonly merchantTransactions: Shown<readonly PosTransactionModel[]>
  /** A shift is being opened or closed, or somebody pays: what is shown stands still. */
  readonly isBusy: boolean
  readonly cashierNameInput: string
  readonly openingCashInput: string
  readonly tab: TerminalTab
  readonly catalogue: readonly KatalogItem[]
  readonly cart: readonly CartEntry[]
  /** Whole rupiah. */
  readonly keypadAmount: number
}

/** Every visit begins with it. */
export const initialTerminal: KasirPosState = {
  merchants: notYetShown,
  activeMerchant: null,
  activeShift: { stage: 'loading' },
  merchantTransactions: notYetShown,
  isBusy: false,
  cashierNameInput: '',
  openingCashInput: '',
  tab: 'katalog',
  catalogue: builtInCatalogue,
  cart: [],
  keypadAmount: 0,
}

export const linesOf = ({ cart, catalogue }: KasirPosState): CartLine[] => cartLines(cart, catalogue)

/** None when there is nothing to pay, or no shift in which it could be paid. */
export function saleOf(state: KasirPosState): Sale | null {
  const { activeMerchant: merchant, activeShift } = state
  const lines = linesOf(state)
  const total = cartTotal(lines)
  if (total === 0 || !merchant || activeShift.stage !== 'open') return null
  return { lines, total, merchant, shiftId: activeShift.shift.id }
}
