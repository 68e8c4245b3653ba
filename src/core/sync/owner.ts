import { readStoredUser } from '@/core/session/store'
import { parseUser } from '@/core/session/user'
import type { SecureStorageService } from '@/platform/secrets'

/** The person and role for whom a run works. */
export interface Owner {
  readonly userId: string
  /** Lower case. */
  readonly role: string
}

/** Whose session this device holds now, whichever tab has opened it. */
export async function storedOwner(storage: SecureStorageService): Promise<Owner | null> {
  const stored = await readStoredUser(storage)
  const user = stored && parseUser(stored)
  return user && { userId: user.id, role: roleOf(user.role) }
}

export function roleOf(role: string): string {
  return role.trim().toLowerCase()
}

export function isSameOwner(one: Owner | null, other: Owner | null): boolean {
  return one?.userId === other?.userId && one?.role === other?.role
}
