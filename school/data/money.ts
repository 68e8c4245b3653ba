import { formatYmd, WibTime } from '@/core/time'
import type { Fields } from '../fields'
import { atWib, schoolYear, shiftDate } from '../time'

const monthlyFees = { SPP: 350_000, Syahriyah: 500_000 }

/** What a family owes for each month and what it has paid, the newest first. A scholarship covers half of the SPP. */
export function feesOf(
  today: string,
  nis: string,
  isScholar: boolean,
): { bills: Fields[]; payments: Fields[] } {
  const thisMonth = today.slice(0, 7)
  const [year, month] = thisMonth.split('-').map(Number) as [number, number]
  const months = Array.from({ length: 8 }, (_, ago) => formatYmd(new WibTime(year, month - ago)).slice(0, 7))

  const bill = (month: string, category: keyof typeof monthlyFees) => {
    const original = monthlyFees[category]
    const scholarship = isScholar && category === 'SPP' ? original / 2 : 0
    const final = original - scholarship
    const paid = month < thisMonth ? final : category === 'SPP' ? 0 : 200_000
    return {
      category_name: category,
      invoice_number: `INV-${month.replace('-', '')}-${category.slice(0, 3).toUpperCase()}-${nis}`,
      billing_month: Number(month.slice(5)),
      academic_year_name: schoolYear(`${month}-01`),
      due_date: `${month}-10`,
      original_amount: original,
      scholarship_amount: scholarship,
      final_amount: final,
      paid_amount: paid,
      remaining_amount: final - paid,
      status: paid === final ? 'PAID' : paid > 0 ? 'PARTIAL' : 'UNPAID',
      notes: null,
    }
  }
  const payment = (month: string) => {
    const day = month < thisMonth ? `${month}-08` : shiftDate(today, -1)
    return {
      total_payment: bill(month, 'SPP').paid_amount + bill(month, 'Syahriyah').paid_amount,
      payment_status: 'Berhasil',
      payment_date: day,
      receipt_number: `KW-${day.replaceAll('-', '')}-${nis}`,
      payment_method: month < thisMonth ? 'Transfer Bank' : 'Tunai Loket',
      notes: month < thisMonth ? null : 'Cicilan Syahriyah',
    }
  }
  return {
    bills: months.flatMap(month => [bill(month, 'SPP'), bill(month, 'Syahriyah')]),
    payments: months.map(payment),
  }
}

export const canteenPurchase = 'Belanja kantin'

/** What has come onto a student's savings and gone from them, the newest first. */
export function movementsOf(today: string, nis: string): Fields[] {
  const month = (ago: number): [string, number, number][] => [
    ['Setoran wali', 150_000, ago + 28],
    ['Uang saku mingguan', -50_000, ago + 21],
    ['Uang saku mingguan', -50_000, ago + 14],
    ['Uang saku mingguan', -50_000, ago + 7],
  ]
  const movements: [description: string, amount: number, daysAgo: number][] = [
    ['Setoran awal', 100_000, 120],
    ['Buku dan alat tulis', -100_000, 110],
    ...month(70),
    ...month(42),
    ...month(14),
    ['Setoran wali', 200_000, 5],
    [canteenPurchase, -15_000, 1],
  ]
  let balance = 0
  return movements
    .map(([description, amount, daysAgo]) => {
      balance += amount
      const day = shiftDate(today, -daysAgo)
      return {
        description,
        credit: Math.max(amount, 0),
        debit: Math.max(-amount, 0),
        balance_after: balance,
        transaction_time: atWib(day, '09:30').toISOString(),
        transaction_number: `TRX-${day.replaceAll('-', '')}-${nis}`,
      }
    })
    .reverse()
}
