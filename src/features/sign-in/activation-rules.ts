export const otpLength = 6

/** Why no code can be sent to this number; none when one can. */
export function phoneProblem(phone: string): string | null {
  if (phone === '') return 'Nomor HP tidak boleh kosong.'
  return phone.length < 9 ? 'Nomor HP tidak valid.' : null
}

export const digitsOnly = (text: string): string => text.replace(/\D/g, '')

/**
 * The boxes after something was typed, pasted or filled in at one of them: further digits go on into the
 * boxes behind it.
 */
export function fillDigits(boxes: readonly string[], at: number, text: string): string[] {
  const digits = digitsOnly(text)
  return boxes.map((digit, box) => (box === at ? (digits[0] ?? '') : (digits[box - at] ?? digit)))
}

/** Where the cursor goes on: forward after a digit, back after an emptied box. */
export function nextBox(at: number, text: string): number {
  const count = digitsOnly(text).length
  return Math.min(otpLength - 1, Math.max(0, at + (count || -1)))
}

export interface NewPassword {
  readonly phone: string
  readonly password: string
  readonly confirmation: string
}

export const hasMinLength = ({ password }: NewPassword) => password.length >= 8
export const hasLetterAndDigit = ({ password }: NewPassword) => /[a-z]/i.test(password) && /\d/.test(password)
export const differsFromPhone = ({ password, phone }: NewPassword) => password !== phone
export const confirmationMatches = ({ password, confirmation }: NewPassword) =>
  password !== '' && password === confirmation

export const passwordRules = [
  { text: 'Minimal 8 karakter', isMet: hasMinLength },
  { text: 'Kombinasi huruf & angka', isMet: hasLetterAndDigit },
  { text: 'Tidak sama dengan nomor HP', isMet: differsFromPhone },
  { text: 'Konfirmasi password cocok', isMet: confirmationMatches },
]

export const canActivate = (chosen: NewPassword) => passwordRules.every(rule => rule.isMet(chosen))
