import { formatWib } from './format'
import { parseYmdDate } from './read'
import { toWib, WibTime } from './wib'

/** Both days are part of it. */
export interface DayRange {
  readonly from: WibTime
  readonly to: WibTime
}

const labels = {
  semua: 'Semua',
  hariIni: 'Hari Ini',
  tujuhHari: '7 Hari',
  bulanIni: 'Bulan Ini',
  rentang: 'Pilih Tanggal',
} as const

export type PeriodeFilter = keyof typeof labels

export const periodeFilters = Object.keys(labels) as PeriodeFilter[]

/** The days of which records are wanted. */
export interface Period {
  readonly periode: PeriodeFilter
  /** The days that were chosen last; they count while `periode` is "rentang". */
  readonly rentang: DayRange | null
}

/** Gives a test for a record's date. It accepts every date when the period has no days. */
export function periodTest({ periode, rentang }: Period, now: Date): (date: unknown) => boolean {
  const today = toWib(now).startOfDay()
  const { year, month } = today
  const ranges: Record<PeriodeFilter, DayRange | null> = {
    semua: null,
    hariIni: { from: today, to: today },
    tujuhHari: { from: today.plusDays(-6), to: today },
    bulanIni: { from: new WibTime(year, month), to: new WibTime(year, month + 1, 0) },
    rentang,
  }
  const days = ranges[periode]
  return date => {
    const day = days && parseYmdDate(date)
    return !days || (day !== null && day >= days.from && day <= days.to)
  }
}

/** The label of a choice. For "rentang" it is the chosen days while they are in force. */
export function periodeLabel(periode: PeriodeFilter, { periode: chosen, rentang }: Period): string {
  if (periode !== 'rentang' || chosen !== 'rentang' || !rentang) return labels[periode]
  return `${formatWib(rentang.from, 'd MMM')} - ${formatWib(rentang.to, 'd MMM')}`
}
