import { BukuTamuModel } from '@/core/database'
import { anyHolds } from '@/ui/monitoring'

export interface Guests {
  readonly inside: readonly BukuTamuModel[]
  /** The latest ones, the newest first. */
  readonly exited: readonly BukuTamuModel[]
}

export type GuestFilter = 'ALL' | 'AKTIF' | 'SELESAI'

export function visibleGuests({ inside, exited }: Guests, filter: GuestFilter, search: string) {
  const wanted = search.trim().toLowerCase()
  return [...(filter === 'SELESAI' ? [] : inside), ...(filter === 'AKTIF' ? [] : exited)].filter(
    ({ guestName, purpose, studentName }) => anyHolds(wanted, guestName, purpose, studentName ?? ''),
  )
}

/** What the form asks, as it was typed. */
export interface GuestEntries {
  readonly name: string
  readonly purpose: string
  readonly student: string
}

export const isComplete = ({ name, purpose }: GuestEntries): boolean =>
  name.trim() !== '' && purpose.trim() !== ''

export const guestOf = (
  { name, purpose, student }: GuestEntries,
  userId: string,
  now = new Date(),
): BukuTamuModel =>
  BukuTamuModel.create({
    localId: crypto.randomUUID(),
    userId,
    guestName: name.trim(),
    purpose: purpose.trim(),
    studentName: student.trim() || null,
    entryTime: now,
    createdAt: now,
    synced: false,
  })
