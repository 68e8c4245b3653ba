import { digitsOf, parseDecimal, roundHalfAway } from './numbers'

/** 1500000 as "1.500.000". */
export function groupThousands(value: number): string {
  return String(roundHalfAway(value)).replace(/\B(?=(\d{3})+$)/g, '.')
}

/**
 * An amount in whole rupiah: "Rp 1.500.000", "-Rp 2.500". Takes numbers and plain numeric texts;
 * a text with separators goes through `parseAmount` first, or it counts as 0.
 */
export function formatRupiah(value: unknown): string {
  return formatRupiahSymbol(parseDecimal(String(value ?? 0)) ?? 0)
}

/** A formatter that writes whole amounts behind the given symbol, which brings its own blank if it wants one. */
export function rupiahCurrencyFormat(symbol: string): (amount: number) => string {
  return amount => {
    const whole = Number.isFinite(amount) ? roundHalfAway(amount) : 0
    return `${whole < 0 ? '-' : ''}${symbol}${groupThousands(Math.abs(whole))}`
  }
}

export const formatRupiahSymbol = rupiahCurrencyFormat('Rp ')

/**
 * Reads an amount as the server or a person writes it: 1500, "1.500", "Rp. 1.500,50", "Rp 1.500,-".
 * A lone comma marks decimals. What cannot be read is 0.
 */
export function parseAmount(value: unknown): number {
  if (typeof value === 'number') return value
  if (typeof value !== 'string') return 0
  return parseDecimal(digitsOf(value, /\.\d{3}(?!\d)/)) ?? 0
}
