import type { WaliRfidModel } from '../records'

export type WaliFilter = 'all' | 'registered' | 'unregistered'

const isRegistered = ({ rfidAyah, rfidIbu }: WaliRfidModel) => Boolean(rfidAyah || rfidIbu)

/** The families that pass the filter and in which something matches the search, in their order. */
export function filterWaliFamilies(
  families: readonly WaliRfidModel[],
  filter: WaliFilter,
  search: string,
): readonly WaliRfidModel[] {
  const passing =
    filter === 'all'
      ? families
      : families.filter(family => isRegistered(family) === (filter === 'registered'))
  const query = search.trim().toLowerCase()
  if (!query) return passing
  const compact = normalizeSearchText(query)
  const phone = normalizePhone(query)
  const matches = (field: string | null) =>
    Boolean(field) &&
    (String(field).toLowerCase().includes(query) ||
      (compact !== '' && normalizeSearchText(String(field)).includes(compact)))
  return passing.filter(
    family =>
      searchedFields(family).some(matches) ||
      (phone.length >= 4 && normalizePhone(family.phone ?? '').includes(phone)),
  )
}

const searchedFields = ({ id: _, anak, ...family }: WaliRfidModel): (string | null)[] => [
  ...Object.values(family),
  ...anak.flatMap(({ id: _, nisList, ...child }) => [...Object.values(child), ...nisList]),
]

/** Finds a number also where one side has blanks or hyphens in it. */
export const normalizeSearchText = (text: string) => text.toLowerCase().replace(/[^a-z0-9]/g, '')

/** "+62 812-…" and "0812…" are one telephone. */
export function normalizePhone(text: string): string {
  const digits = text.replace(/\D/g, '')
  return digits.length >= 10 ? digits.replace(/^62/, '0') : digits
}

export function waliStats(families: readonly WaliRfidModel[]): string {
  const students = new Set(families.flatMap(({ anak }) => anak.map(({ id }) => id)))
  return `Wali: ${families.length} · Terekam: ${families.filter(isRegistered).length} · Santri: ${students.size}`
}

export function shownNik({ nikAyah, nik, nikIbu, anak }: WaliRfidModel): string {
  return nikAyah || nik || nikIbu || anak[0]?.nikSantri || ''
}

const isAddress = (text: string | null): text is string => !['', '-'].includes(text?.trim() ?? '')

export function shownAddress({ alamat, anak }: WaliRfidModel): string {
  if (isAddress(alamat)) return alamat.trim()
  return anak.map(child => child.alamat).find(isAddress) ?? ''
}
