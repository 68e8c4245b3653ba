import { textOr } from '@/core/json'
import { formatRupiah, lenientDouble, parseAmount } from '@/core/numbers'
import type { EvidenceRef } from '@/core/portal'

export interface PortalRow {
  readonly label: string
  readonly value: string
}

/** One card of a section. */
export interface PortalEntry {
  readonly title: string
  readonly status?: string
  readonly rows: readonly PortalRow[]
  readonly evidence?: EvidenceRef
}

export const portalRow = (label: string, value: unknown, fallback?: string): PortalRow => ({
  label,
  value: textOr(value, fallback),
})

/** No row if the school has sent no value. */
export const rowIfKnown = (label: string, value: unknown): PortalRow[] =>
  textOr(value, '') ? [portalRow(label, value)] : []

/** A count or a percentage. Anything that is not a number becomes 0. */
export const portalNumber = (value: unknown): string => String(lenientDouble(value))

export const money = (value: unknown): string => formatRupiah(parseAmount(value))

/** "2025/2026 (Ganjil)" */
export const withSemester = (year: string, semester: unknown): string =>
  textOr(semester, '') ? `${year} (${textOr(semester)})` : year
