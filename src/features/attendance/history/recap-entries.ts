import { isJsonMap, type JsonMap } from '@/core/json'
import { lenientInt } from '@/core/numbers'
import { formatWib, readInstant } from '@/core/time'
import { filledOrEmpty } from './entries'
import { compareTexts } from './filter'

/** A student who was absent often. */
export interface RekapAlpaEntry {
  readonly namaLengkap: string
  readonly nis: string
  readonly namaAsrama: string
  readonly namaKamar: string
  readonly totalAlpa: number
  /** Each absence: "tanggal", "namaKegiatan" and "jamMulai". */
  readonly rincianAlpa: readonly JsonMap[]
}

export function parseRekapAlpa(answer: unknown, minAlpa: number): RekapAlpaEntry[] {
  const data = isJsonMap(answer) ? answer.data : null
  if (!Array.isArray(data)) throw new Error('Balasan rekap Alpa tidak dikenali')
  const entries = data.filter(isJsonMap).map(each => ({
    namaLengkap: filledOrEmpty(each.namaLengkap),
    nis: filledOrEmpty(each.nis),
    namaAsrama: filledOrEmpty(each.namaAsrama),
    namaKamar: filledOrEmpty(each.namaKamar),
    totalAlpa: lenientInt(each.totalAlpa),
    rincianAlpa: Array.isArray(each.rincianAlpa) ? each.rincianAlpa.filter(isJsonMap) : [],
  }))
  return entries.filter(each => each.totalAlpa >= minAlpa)
}

export const urutAlpaLabels = {
  terbanyak: 'Alpa terbanyak',
  nama: 'Nama A–Z',
  asrama: 'Asrama & kamar',
} as const

export type UrutAlpa = keyof typeof urutAlpaLabels

type Compare = (a: RekapAlpaEntry, b: RekapAlpaEntry) => number

const firstDifference: Record<UrutAlpa, Compare> = {
  terbanyak: (a, b) => b.totalAlpa - a.totalAlpa,
  nama: () => 0,
  asrama: (a, b) => compareTexts(a.namaAsrama, b.namaAsrama) || compareTexts(a.namaKamar, b.namaKamar),
}

export const sortRekapAlpa = (entries: readonly RekapAlpaEntry[], order: UrutAlpa): RekapAlpaEntry[] =>
  entries.toSorted((a, b) => firstDifference[order](a, b) || compareTexts(a.namaLengkap, b.namaLengkap))

export function absenceLine({ tanggal, namaKegiatan, jamMulai }: JsonMap): string {
  const day = readInstant(tanggal)
  return [day ? formatWib(day, 'EEE, d MMM') : tanggal, namaKegiatan, jamMulai]
    .map(filledOrEmpty)
    .join('  ·  ')
}
