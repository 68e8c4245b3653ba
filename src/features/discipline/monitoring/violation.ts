import { asJsonMap, isJsonMap, type JsonMap, textOr, valueIn } from '@/core/json'
import { lenientInt } from '@/core/numbers'
import { formatYmd, readInstant } from '@/core/time'
import { anyHolds, type MonitoringAnswer } from '@/ui/monitoring'
import type { MonitoringFilter } from '@/ui/monitoring-filter'

/** An entry in the book of conduct. Lists for staff and the families' bundles write it the same way. */
export interface Violation {
  readonly id: unknown
  readonly name: string
  readonly nis: string
  readonly kelas: string
  readonly kamar: string
  readonly ruleName: string
  readonly category: string
  readonly points: number
  readonly sanctionDesc: string
  readonly isDone: boolean
  readonly time: Date | null
  /** None when the school does not tell who noted it. */
  readonly reporterName: string | null
  readonly buktiFoto: string
  /** A family's record only says that there are photos. */
  readonly hasBuktiFoto: boolean
}

export function readViolation(row: JsonMap): Violation {
  const reporter = valueIn(row, 'reporterName')
  return {
    id: row.id,
    name: textOr(row.studentName),
    nis: textOr(row.studentNoInduk),
    kelas: textOr(row.studentKelas, ''),
    kamar: textOr(row.studentKamar, ''),
    ruleName: textOr(row.ruleName, 'Pelanggaran'),
    category: textOr(row.category),
    points: lenientInt(row.points),
    sanctionDesc: textOr(row.sanctionDesc),
    isDone: String(row.sanctionStatus ?? '').toLowerCase() === 'sudah',
    time: readInstant(row.timestamp),
    reporterName: reporter === null ? null : String(reporter),
    buktiFoto: String(row.buktiFoto ?? ''),
    hasBuktiFoto: row.hasBuktiFoto === true,
  }
}

export const violationsPerPage = 20

/** The school applies all filters except room and class. */
export const violationQuery = (filter: MonitoringFilter, page: number) => ({
  page,
  limit: violationsPerPage,
  search: filter.search.trim() || null,
  kategori: filter.kategori || null,
  status: filter.status ? (filter.status.toLowerCase().includes('belum') ? 'belum' : 'sudah') : null,
  from: filter.dateFrom && formatYmd(filter.dateFrom),
  to: filter.dateTo && formatYmd(filter.dateTo),
})

export const isOfPlace = ({ kamar, kelas }: Violation, wanted: MonitoringFilter): boolean =>
  anyHolds(wanted.kamar, kamar) && anyHolds(wanted.kelas, kelas)

export function readViolationAnswer(answer: unknown): MonitoringAnswer | null {
  if (!isJsonMap(answer) || answer.success !== true) return null
  const rows = answer.data ?? []
  if (!Array.isArray(rows)) return null
  const { total, totalPages } = asJsonMap(answer.pagination)
  return {
    rows,
    total: lenientInt(total ?? rows.length),
    pageCount: lenientInt(totalPages ?? 1),
    ...(isJsonMap(answer.stats) && { summary: answer.stats }),
  }
}
