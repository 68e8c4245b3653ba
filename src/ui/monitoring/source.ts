import type { RequestOptions } from '@/core/api/contract'
import type { JsonMap } from '@/core/json'
import type { MonitoringFilter } from '../monitoring-filter'

/** Where the records of all students come from, and which of them pass a filter. */
export interface MonitoringSource<R> {
  /** Names the list in the log and its copy on the device: "izin keluar". */
  readonly name: string
  /** What the school is asked for. */
  readonly path: string
  readonly query?: (filter: MonitoringFilter, page: number) => RequestOptions['queryParameters']
  /** Gives null for an unusable answer, which counts as a failed load. By default only a plain list is usable. */
  readonly readAnswer?: (answer: unknown) => MonitoringAnswer | null
  readonly readRecord: (row: JsonMap) => R
  /** The texts of `wanted` are trimmed and in lower case, and empty where nothing was chosen. */
  readonly matches: (record: R, wanted: MonitoringFilter, now: Date) => boolean
  /** The school filters and pages the list itself, so it is asked again for each filter. `matches` applies the rest. */
  readonly isPagedBySchool?: boolean
  /** How many more are shown at a time. */
  readonly pageSize?: number
  /** The pause before more of the loaded records are shown. */
  readonly pauseMs?: number
}

export interface MonitoringAnswer {
  readonly rows: readonly unknown[]
  /** How many records match, and on how many pages. Only a school that pages the list itself tells this. */
  readonly total?: number
  readonly pageCount?: number
  /** What the school counted over all pages. */
  readonly summary?: JsonMap
}

export const readPlainList = (answer: unknown): MonitoringAnswer | null =>
  Array.isArray(answer) ? { rows: answer } : null

/** Whether one of the texts contains `wanted`. An empty one is contained in every text. */
export const anyHolds = (wanted: string, ...texts: string[]): boolean =>
  texts.some(text => text.toLowerCase().includes(wanted))

const prepared = (text: string) => text.trim().toLowerCase()

export const preparedFilter = (filter: MonitoringFilter): MonitoringFilter => ({
  ...filter,
  kamar: prepared(filter.kamar),
  kelas: prepared(filter.kelas),
  status: prepared(filter.status),
  kategori: prepared(filter.kategori),
  search: prepared(filter.search),
})
