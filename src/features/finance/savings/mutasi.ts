import { asJsonMap, isJsonMap, type JsonMap, mapsIn } from '@/core/json'
import { parseAmount, roundHalfAway } from '@/core/numbers'
import { formatWib, parseYmdDate, toWib, WibTime } from '@/core/time'
import type { DayRange } from '@/ui/date-range'
import { textIn } from '../fields'

export interface TabunganAccountModel {
  readonly accountNumber: string
  readonly currentBalance: number
  readonly isLocked: boolean
  readonly lockReason: string
}

export interface MutasiTabunganModel {
  readonly credit: number
  readonly debit: number
  readonly balanceAfter: number
  readonly description: string | null
  readonly transactionTime: unknown
  readonly transactionNumber: string | null
}

/** Null stands for a student without an account. */
export function readAccount(account: unknown): TabunganAccountModel | null {
  if (!isJsonMap(account)) return null
  return {
    accountNumber: String(account.account_number ?? '-'),
    currentBalance: parseAmount(account.current_balance),
    isLocked: account.is_locked === true,
    lockReason: String(account.lock_reason ?? '').trim(),
  }
}

export function readSavings(data: JsonMap) {
  const { account, mutasi } = asJsonMap(data.tabungan)
  return { account: readAccount(account), mutations: mapsIn(mutasi).map(readMutasi) }
}

const readMutasi = (row: JsonMap): MutasiTabunganModel => ({
  credit: parseAmount(row.credit),
  debit: parseAmount(row.debit),
  balanceAfter: parseAmount(row.balance_after),
  description: textIn(row.description),
  transactionTime: row.transaction_time,
  transactionNumber: textIn(row.transaction_number),
})

export const isMutasiMasuk = ({ credit, debit }: MutasiTabunganModel): boolean =>
  credit > 0 && credit >= debit

export type JenisMutasiFilter = 'semua' | 'masuk' | 'keluar'

export const periodeLabels = {
  semua: 'Semua',
  hariIni: 'Hari Ini',
  tujuhHari: '7 Hari',
  bulanIni: 'Bulan Ini',
  rentang: 'Pilih Tanggal',
} as const

export type PeriodeFilterTabungan = keyof typeof periodeLabels

export interface MutasiFilter {
  readonly jenis: JenisMutasiFilter
  readonly periode: PeriodeFilterTabungan
  /** The days that were chosen last; they count while `periode` is "rentang". */
  readonly rentang: DayRange | null
  readonly search: string
}

export const noFilter: MutasiFilter = { jenis: 'semua', periode: 'semua', rentang: null, search: '' }

export const isFilterAktif = ({ jenis, periode, search }: MutasiFilter): boolean =>
  jenis !== 'semua' || periode !== 'semua' || search.trim() !== ''

export function filterMutasi(
  mutations: readonly MutasiTabunganModel[],
  filter: Partial<MutasiFilter>,
  now: Date,
): MutasiTabunganModel[] {
  const { jenis, search, ...period } = { ...noFilter, ...filter }
  const days = daysOf(period, toWib(now).startOfDay())
  const wanted = search.trim().toLowerCase()
  return mutations.filter(mutation => {
    const { description, transactionNumber, transactionTime } = mutation
    if (jenis !== 'semua' && isMutasiMasuk(mutation) !== (jenis === 'masuk')) return false
    if (![description, transactionNumber].some(text => (text ?? '').toLowerCase().includes(wanted)))
      return false
    const day = days && parseYmdDate(transactionTime)
    return !days || (day !== null && day >= days.from && day <= days.to)
  })
}

function daysOf({ periode, rentang }: Pick<MutasiFilter, 'periode' | 'rentang'>, today: WibTime) {
  const { year, month } = today
  const days: Record<PeriodeFilterTabungan, DayRange | null> = {
    semua: null,
    hariIni: { from: today, to: today },
    tujuhHari: { from: today.plusDays(-6), to: today },
    bulanIni: { from: new WibTime(year, month), to: new WibTime(year, month + 1, 0) },
    rentang,
  }
  return days[periode]
}

export interface TotalMutasi {
  readonly countMasuk: number
  readonly masuk: number
  readonly countKeluar: number
  readonly keluar: number
}

export function hitungTotalMutasi(mutations: readonly MutasiTabunganModel[]): TotalMutasi {
  const incoming = mutations.filter(isMutasiMasuk)
  const outgoing = mutations.filter(mutation => !isMutasiMasuk(mutation))
  return {
    countMasuk: incoming.length,
    masuk: incoming.reduce((sum, { credit }) => sum + roundHalfAway(credit), 0),
    countKeluar: outgoing.length,
    keluar: outgoing.reduce((sum, { debit }) => sum + roundHalfAway(debit), 0),
  }
}

export function labelRentang({ periode, rentang }: MutasiFilter): string {
  if (periode !== 'rentang' || !rentang) return periodeLabels.rentang
  return `${formatWib(rentang.from, 'd MMM')} - ${formatWib(rentang.to, 'd MMM')}`
}
