import { asJsonMap, isJsonMap, type JsonMap, mapsIn } from '@/core/json'
import { anyHolds } from '@/ui/monitoring'

/** One of the management staff, to whom a report may go. */
export interface PengurusRecipient {
  readonly id: string
  readonly name: string
  readonly jabatan: string
  readonly kategori: string
  /** Without a WhatsApp number the person is shown, and can't be chosen. */
  readonly hasPhone: boolean
}

/** What the school lets this person do. An answer may tell a part of it, or nothing. */
export interface Permissions {
  readonly canCreate: boolean
  /** Only the staff of one category are offered. */
  readonly isRestrictedCategory: boolean
  readonly targetCategory: string | null
}

export const MAX_RECIPIENTS = 20
export const ALL_CATEGORIES = 'Semua'

export const readRecipients = (answer: unknown): PengurusRecipient[] =>
  mapsIn(isJsonMap(answer) ? answer.data : answer)
    .map(each => ({
      id: String(each.id ?? ''),
      name: String(each.name ?? 'Pengurus'),
      jabatan: String(each.jabatan ?? 'Pengurus'),
      kategori: String(each.kategori ?? 'Umum'),
      hasPhone: each.has_phone === true,
    }))
    .filter(({ id }) => id !== '')

export function readPermissions(answer: unknown): Partial<Permissions> {
  const { canCreate, isRestrictedCategory, targetCategory }: JsonMap = asJsonMap(answer)
  return {
    ...(typeof canCreate === 'boolean' && { canCreate }),
    ...(typeof isRestrictedCategory === 'boolean' && { isRestrictedCategory }),
    ...(typeof targetCategory === 'string' && { targetCategory }),
  }
}

export const categoriesOf = (recipients: readonly PengurusRecipient[]): string[] => [
  ALL_CATEGORIES,
  ...new Set(recipients.map(({ kategori }) => kategori.trim()).filter(Boolean)),
]

export function visibleRecipients(
  recipients: readonly PengurusRecipient[],
  { search, category }: { search: string; category: string },
): PengurusRecipient[] {
  const wanted = search.trim().toLowerCase()
  return recipients.filter(
    ({ name, jabatan, kategori }) =>
      (category === ALL_CATEGORIES || kategori.trim() === category) &&
      anyHolds(wanted, name, jabatan, kategori),
  )
}

/** Adds those who can be reached, in their order, until the school takes no more. */
export function withAvailable(selected: readonly string[], visible: readonly PengurusRecipient[]): string[] {
  const added = visible.filter(({ id, hasPhone }) => hasPhone && !selected.includes(id))
  const room = Math.max(MAX_RECIPIENTS - selected.length, 0)
  return [...selected, ...added.slice(0, room).map(({ id }) => id)]
}

/** "HB" for Hasan Basri. */
export const initialsOf = (name: string): string =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map(word => [...word][0] ?? '')
    .join('')
    .toUpperCase() || 'P'
