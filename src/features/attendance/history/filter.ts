import { formatWib, type WibTime } from '@/core/time'
import { type RiwayatEntry, schoolDay } from './entries'

export const historyStatuses = {
  hadir: 'Hadir',
  terlambat: 'Terlambat',
  alpa: 'Alpa',
  izin: 'Izin',
  sakit: 'Sakit',
} as const

export type HistoryStatus = keyof typeof historyStatuses

export interface RiwayatFilter {
  readonly asramaFilter: string | null
  readonly query: string
  /** Null shows all. */
  readonly statusFilter: HistoryStatus | null
}

/** `pending` counts the rows that the school does not have yet. */
export type RiwayatStatusCounts = Readonly<Record<HistoryStatus | 'total' | 'pending', number>>

export const noCounts: RiwayatStatusCounts = {
  hadir: 0,
  terlambat: 0,
  alpa: 0,
  izin: 0,
  sakit: 0,
  total: 0,
  pending: 0,
}

/** The rows to show, in their order, and how many each status would show. */
export function applyRiwayatFilters(rows: readonly RiwayatEntry[], filter: RiwayatFilter) {
  const { asramaFilter, statusFilter } = filter
  const query = filter.query.trim().toLowerCase()
  const found = rows.filter(
    each => (asramaFilter === null || each.namaAsrama === asramaFilter) && matchesRiwayatQuery(each, query),
  )
  return {
    filtered: statusFilter ? found.filter(each => each.status.toLowerCase() === statusFilter) : found,
    counts: countRiwayatStatuses(found),
  }
}

function matchesRiwayatQuery(row: RiwayatEntry, query: string): boolean {
  const { namaLengkap, nis, namaKamar, namaKegiatan } = row
  return (
    !query || [namaLengkap, nis, namaKamar, namaKegiatan].some(each => each.toLowerCase().includes(query))
  )
}

function countRiwayatStatuses(rows: readonly RiwayatEntry[]): RiwayatStatusCounts {
  const counts = { ...noCounts, total: rows.length }
  for (const row of rows) {
    const status = row.status.toLowerCase()
    if (Object.hasOwn(historyStatuses, status)) counts[status as HistoryStatus]++
    if (!row.synced) counts.pending++
  }
  return counts
}

/** The newest day first, and in it by dormitory, room and name; rows without a dormitory end their day. */
export function sortRiwayatEntries(rows: readonly RiwayatEntry[]): RiwayatEntry[] {
  return rows
    .map(row => ({ row, day: schoolDay(row.time) }))
    .sort(
      (a, b) =>
        b.day - a.day ||
        Number(!a.row.namaAsrama) - Number(!b.row.namaAsrama) ||
        compareTexts(a.row.namaAsrama, b.row.namaAsrama) ||
        compareTexts(a.row.namaKamar, b.row.namaKamar) ||
        compareTexts(a.row.namaLengkap, b.row.namaLengkap) ||
        b.row.time.getTime() - a.row.time.getTime(),
    )
    .map(({ row }) => row)
}

export const compareTexts = (a: string, b: string) => (a === b ? 0 : a < b ? -1 : 1)

export interface RiwayatGroup {
  readonly heading: string
  readonly rows: readonly RiwayatEntry[]
}

/** Splits sorted rows where the day or the dormitory changes. */
export function groupRiwayatEntries(rows: readonly RiwayatEntry[]): RiwayatGroup[] {
  const groups: { heading: string; rows: RiwayatEntry[] }[] = []
  let last: RiwayatEntry | undefined
  for (const row of rows) {
    if (last?.namaAsrama === row.namaAsrama && schoolDay(last.time) === schoolDay(row.time)) {
      groups.at(-1)?.rows.push(row)
    } else {
      const heading = `${formatWib(row.time, 'EEEE, d MMM yyyy')}  •  ${row.namaAsrama || 'Tanpa asrama'}`
      groups.push({ heading, rows: [row] })
    }
    last = row
  }
  return groups
}

/** The dormitories that are known, for the choice of one. */
export const asramaOptions = (...lists: (readonly { readonly namaAsrama: string }[])[]): string[] =>
  [...new Set(lists.flat().map(each => each.namaAsrama))].filter(Boolean).sort()

export function rangeLabel(start: WibTime, end: WibTime, today: WibTime): string {
  const last = formatWib(end, 'd MMM yyyy')
  if (end.daysSince(start) > 0) return `${formatWib(start, 'd MMM')} - ${last}`
  return end.daysSince(today) === 0 ? 'Hari Ini' : last
}
