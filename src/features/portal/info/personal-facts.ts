import { textOr } from '@/core/json'
import type { StudentProfile } from '@/core/portal'
import { formatWib, readInstant } from '@/core/time'

/** Profiles write it in Indonesian or English, in full or as one letter: "Pria" and "Putra" are male. */
export const looksFemale = (gender: string): boolean =>
  /^(F|P(?!RIA|UTRA))|PEREMPUAN|WANITA/i.test(gender.trim())

/** "Sleman, 01 Juli 2009", or the part of it that is known. */
export function birthText({ tempatLahir, tanggalLahir }: StudentProfile): string {
  const parts = [textOr(tempatLahir), formatBirthDate(tanggalLahir)]
  return parts.filter(part => part !== '-').join(', ') || '-'
}

function formatBirthDate(value: unknown): string {
  const instant = readInstant(value)
  return instant ? formatWib(instant, 'dd MMMM yyyy') : textOr(value)
}
