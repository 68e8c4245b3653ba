/** A USB reader types a number, the phone's NFC reads identifier bytes. */
export type CardSource = 'usb' | 'nfc'

const SEPARATORS = /[: \-.]/g

/**
 * The one form in which card numbers are stored and compared. A text with a letter A–F is a card identifier
 * in hexadecimal, any other run of digits a decimal number; what is neither comes back cleaned.
 */
export function normalizeCardUid(raw: string): string {
  const cleaned = raw.replace(SEPARATORS, '').trim().toUpperCase()
  if (hasHexLetter(cleaned)) {
    const decimal = hexUidToDecimal(cleaned)
    if (decimal !== null) return decimal
  }
  return isDecimalDigits(cleaned) ? cleaned.replace(/^0+/, '') || '0' : cleaned
}

export function isDecimalDigits(text: string): boolean {
  return /^\d+$/.test(text)
}

export function hasHexLetter(text: string): boolean {
  return /[A-F]/i.test(text)
}

/** USB readers type a card's identifier as one decimal number, its first byte being the lowest. */
export function hexUidToDecimal(hex: string): string | null {
  if (!/^[\dA-F]+$/i.test(hex)) return null
  return BigInt(`0x${reverseBytes(hex)}`).toString()
}

/** The card number of an identifier that the phone's NFC read, also of one without a letter A–F. */
export function nfcCardNumber(uid: string): string {
  return (uid && hexUidToDecimal(uid)) || normalizeCardUid(uid)
}

/**
 * The forms in which a student's card may have been registered, the likeliest first. The first is the number
 * to store and to show. A blank text has no forms: it must not match students without a card.
 */
export function cardUidCandidates(raw: string, source: CardSource = 'usb'): string[] {
  const number = normalizeCardUid(raw)
  if (!number) return []

  const forms = new Set(source === 'nfc' ? [nfcCardNumber(raw), number] : [number])
  // Some USB readers type the identifier, too, and one in 43 has no letter by which to know it.
  if (/^(\d{8}|\d{14})$/.test(raw)) forms.add(nfcCardNumber(raw))
  if (isDecimalDigits(number)) {
    forms.add(number.padStart(8, '0'))
    forms.add(number.padStart(10, '0'))
    const identifier = reverseBytes(evenLength(BigInt(number).toString(16).toUpperCase()).padStart(8, '0'))
    forms.add(identifier)
    // Without a letter A–F it was taken for a number when it was stored, and lost its leading zeros.
    forms.add(normalizeCardUid(identifier))
  }
  return [...forms]
}

function reverseBytes(hex: string): string {
  return (evenLength(hex).match(/../g) ?? []).reverse().join('')
}

function evenLength(hex: string): string {
  return hex.length % 2 ? `0${hex}` : hex
}
