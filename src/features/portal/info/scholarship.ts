import { type JsonMap, textOr } from '@/core/json'
import { formatRupiah, parseAmount, roundHalfAway } from '@/core/numbers'

/** What a scholarship takes off. Schools write a full one in several ways. */
export function discountText({ tipe_potongan, scholarship_type, nominal_potongan }: JsonMap): string {
  const kind = textOr(tipe_potongan, '').toUpperCase()
  const scheme = textOr(scholarship_type, '').toUpperCase()
  const amount = parseAmount(nominal_potongan)
  const isPercentage = kind === 'PERSEN'
  if (scheme === 'FULL' || kind === 'FULL' || (isPercentage && amount === 100))
    return 'Bebas Biaya 100% (Penuh)'
  return isPercentage ? `Diskon ${roundHalfAway(amount)}%` : `Potongan ${formatRupiah(amount)}`
}

export function periodText({ tahun_ajaran, semester }: JsonMap): string {
  const half = textOr(semester, '')
  return `Periode: TA ${textOr(tahun_ajaran, 'Semua Periode')}${half && ` (${half})`}`
}
