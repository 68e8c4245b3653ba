import { parseIntTrimmed } from '@/core/numbers'
import { type SchoolSettings, settings } from '@/settings'
import type { Student } from '../student'

export type MetodeSetoran = 'transfer' | 'va' | 'qris'

export interface Deposit {
  readonly method: MetodeSetoran
  readonly amount: number
}

/** What the school has set up, and a virtual account only with the student's own number: money goes nowhere else. */
export function depositMethodsFor({ nis }: Student, school: SchoolSettings = settings): MetodeSetoran[] {
  const isOffered: Record<MetodeSetoran, boolean> = {
    transfer: school.bankAccounts.length > 0,
    va: virtualAccountOf(nis, school) !== null,
    qris: school.qris !== null,
  }
  return (Object.keys(isOffered) as MetodeSetoran[]).filter(method => isOffered[method])
}

export const virtualAccountOf = (nis: string, { virtualAccountPrefix } = settings): string | null =>
  virtualAccountPrefix && nis ? virtualAccountPrefix + nis : null

/** Why the amount is refused; null when it is not. */
export function validasiNominalSetoran(text: string): string | null {
  if (text === '') return 'Masukkan nominal setoran'
  const amount = parseIntTrimmed(text) ?? 0
  return amount >= 10_000 && Number.isSafeInteger(amount) ? null : 'Nominal setoran minimal Rp 10.000'
}
