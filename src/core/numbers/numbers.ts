/** Rounds to the nearest whole number, halves away from zero: `Math.round(-2.5)` would be -2. */
export function roundHalfAway(value: number): number {
  return Math.sign(value) * Math.round(Math.abs(value)) || 0
}

/** The whole number that the text is, apart from blanks around it. "12.000", "7a" and "" are none. */
export function parseIntTrimmed(text: string): number | null {
  const trimmed = text.trim()
  return /^[+-]?\d+$/.test(trimmed) ? Number(trimmed) || 0 : null
}

/** The number that the text is, with "." as decimal point and an optional exponent. */
export function parseDecimal(text: string): number | null {
  const trimmed = text.trim()
  if (!/^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i.test(trimmed)) return null
  const number = Number(trimmed)
  return Number.isFinite(number) ? number : null
}

/** A whole number out of whatever the school's server sends; 0 when there is none in it. */
export function lenientInt(value: unknown): number {
  if (typeof value === 'number') return Number.isFinite(value) ? Math.trunc(value) || 0 : 0
  if (typeof value !== 'string') return 0
  return Math.trunc(parseDecimal(digitsOf(value, /\.\d{3}/)) ?? 0) || 0
}

/** A number out of whatever the school's server sends; 0 when it is not one. */
export function lenientDouble(value: unknown): number {
  if (typeof value === 'number') return Number.isFinite(value) ? value : 0
  return parseDecimal(String(value ?? '')) ?? 0
}

/**
 * Rewrites a number as people in Indonesia write it ("Rp. 1.500,50") with "." as its only mark, before the
 * decimals. `grouping` tells when dots without a comma stand between thousands.
 */
export function digitsOf(text: string, grouping: RegExp): string {
  // The dot of "Rp." and the dash of "1.500,-" are no part of the number.
  const number = text.replace(/\p{L}+\.?/gu, '').replace(/[.,]?\s*-+\s*$/, '')
  const grouped = number.includes('.') && (number.includes(',') || grouping.test(number))
  return (grouped ? number.replaceAll('.', '') : number).replaceAll(',', '.').replace(/[^0-9.-]/g, '')
}
