import { formatWib, type WibTime } from '@/core/time'

export const periodeAlpaLabels = {
  sepuluhHari: '10 hari terakhir',
  mingguIni: 'Minggu ini',
  mingguLalu: 'Minggu lalu',
  pilihSendiri: 'Pilih tanggal',
} as const

export type PeriodeAlpaKind = keyof typeof periodeAlpaLabels

/** The periods that move on with each day. */
export type MovingPeriode = Exclude<PeriodeAlpaKind, 'pilihSendiri'>

/** Whole days, the first and the last included. */
export interface PeriodeAlpa {
  readonly start: WibTime
  readonly end: WibTime
}

export const LONGEST_PERIOD = 31

export function periodeAlpaFor(kind: MovingPeriode, now: WibTime): PeriodeAlpa {
  const today = now.startOfDay()
  const sunday = today.plusDays(-today.weekday)
  if (kind === 'sepuluhHari') return { start: today.plusDays(-9), end: today }
  if (kind === 'mingguIni') return { start: sunday.plusDays(1), end: today }
  return { start: sunday.plusDays(-6), end: sunday }
}

export const PeriodeAlpa = {
  /** A range that is too long loses its first days. */
  pilih(from: WibTime, to: WibTime): PeriodeAlpa {
    const [start, end] = [from.startOfDay(), to.startOfDay()]
    const isTooLong = end.daysSince(start) >= LONGEST_PERIOD
    return { start: isTooLong ? end.plusDays(1 - LONGEST_PERIOD) : start, end }
  },
}

/** How many absences are "often": six in ten days, and never fewer than three. */
export function minAlpaFor({ start, end }: PeriodeAlpa): number {
  return Math.max(3, Math.round(((end.daysSince(start) + 1) * 6) / 10))
}

export function periodeLabel({ start, end }: PeriodeAlpa): string {
  const [first, last] = [start, end].map(day => formatWib(day, 'd MMM'))
  return end.daysSince(start) === 0 ? (first as string) : `${first} – ${last}`
}
