/*
 * Narrows the list of students by search text, status, room and class, and works out what the
 * menus offer. Statuses are compared and counted through one normalised key, so that a different
 * spelling neither hides a student nor splits a count. The functions leave their input as it is
 * and return new lists.
 */
import type { SantriModel } from '@/core/database'
import { statusKey } from './helpers'

export interface DirectoryFilter {
  readonly search: string
  /** Null takes every status, room or class. */
  readonly selectedStatus: string | null
  /**
   * Compared exactly, unlike the status: a different letter case is a different room.
   */
  readonly selectedKamar: string | null
  readonly selectedKelas: string | null
}

export const ACTIVE = 'Aktif'

export const atOpening: DirectoryFilter = {
  search: '',
  selectedStatus: ACTIVE,
  selectedKamar: null,
  selectedKelas: null,
}

/** Searching is no filter: it stays when the filters are reset. */
export const hasActiveDirectoryFilters = (filter: DirectoryFilter): boolean =>
  filter.selectedStatus !== ACTIVE || filter.selectedKamar !== null || filter.selectedKelas !== null

export function applyDirectoryFilters(
  allStudents: readonly SantriModel[],
  { search, selectedStatus, selectedKamar, selectedKelas }: DirectoryFilter,
): readonly SantriModel[] {
  // A search of nothing but spaces becomes empty and then matches everyone.
  const query = search.trim().toLowerCase()
  // Worked out once for the whole list. "Non-Aktif" and "nonaktif" both give "non-aktif".
  const key = selectedStatus === null ? null : comparable(selectedStatus)
  return allStudents.filter(
    ({ nama, noInduk, kamar, kelas, status }) =>
      (!query || nama.toLowerCase().includes(query) || noInduk.toLowerCase().includes(query)) &&
      (selectedKamar === null || kamar === selectedKamar) &&
      (selectedKelas === null || kelas === selectedKelas) &&
      (key === null || comparable(status) === key),
  )
}

/**
 * Names that differ only in case give 0, so sorting leaves them in the order they had.
 */
export function compareByName(one: SantriModel, other: SantriModel): number {
  const [a, b] = [one.nama.toLowerCase(), other.nama.toLowerCase()]
  return a < b ? -1 : a > b ? 1 : 0
}

/** The rooms or classes that there are; "-" stands for none. */
export const choicesOf = (values: readonly string[]): string[] =>
  [...new Set(values)].filter(value => value && value !== '-').sort()

/** Schools write "non-aktif" in two ways. */
const comparable = (status: string) => (statusKey(status) === 'nonaktif' ? 'non-aktif' : statusKey(status))

/**
 * Does not trim, so the caller has to: "AKTIF" gives "Aktif", but a leading space would take the
 * place of the capital.
 */
export function statusMenuLabel(status: string): string {
  const lower = status.toLowerCase()
  if (lower === 'nonaktif' || lower === 'non-aktif') return 'Non-Aktif'
  return lower.charAt(0).toUpperCase() + lower.slice(1)
}

interface StatusMenuEntry {
  readonly label: string
  readonly count: number
}

/** The usual statuses, and behind them what else the students have. */
export function statusMenuEntries(allStudents: readonly SantriModel[]): StatusMenuEntry[] {
  const counts = new Map<string, number>()
  for (const { status } of allStudents) {
    // "AKTIF" and "aktif " both count under "aktif", which makes 2.
    const key = comparable(status)
    counts.set(key, (counts.get(key) ?? 0) + 1)
  }
  const stored = allStudents.map(({ status }) => status.trim()).filter(Boolean)
  // A set keeps the first place of a repeated label, so a stored "AKTIF" adds no second "Aktif"
  // behind the usual four.
  const labels = new Set([ACTIVE, 'Boyong', 'Non-Aktif', 'Pindah', ...stored.map(statusMenuLabel)])
  return [...labels].map(label => ({ label, count: counts.get(comparable(label)) ?? 0 }))
}
