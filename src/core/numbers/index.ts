export { formatRupiah, formatRupiahSymbol, groupThousands, parseAmount, rupiahCurrencyFormat } from './money'
export { lenientDouble, lenientInt, parseDecimal, parseIntTrimmed, roundHalfAway } from './numbers'
