import { asJsonMap, textOr } from '@/core/json'
import { nameIn, type SantriProfileBundle } from '@/core/portal'

/** Whose money it is. What the school doesn't tell is empty. */
export interface Student {
  readonly name: string
  readonly nis: string
}

export function studentOf({ data }: SantriProfileBundle): Student {
  const profile = asJsonMap(data.profil)
  return { name: textOr(nameIn(profile), ''), nis: textOr(profile.nis, '') }
}
