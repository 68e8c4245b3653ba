import { asJsonMap, type JsonMap, textOr } from '@/core/json'
import { formatRupiah, parseAmount } from '@/core/numbers'
import { formatDateShortId, formatDateTimeWib } from '@/core/time'
import {
  money,
  type PortalEntry,
  type PortalRow,
  portalNumber,
  portalRow,
  rowIfKnown,
  withSemester,
} from './rows'

export function savingsSummary(data: JsonMap): PortalRow[] {
  const { saldoTabungan, nomorRekening } = asJsonMap(data.kpi)
  return [portalRow('Saldo', money(saldoTabungan)), portalRow('No. Rekening', nomorRekening)]
}

export const mutationEntry = (record: JsonMap): PortalEntry => ({
  title: textOr(record.description),
  status: parseAmount(record.debit) > 0 ? `- ${money(record.debit)}` : `+ ${money(record.credit)}`,
  rows: [
    portalRow('Waktu', formatDateTimeWib(record.transaction_time)),
    portalRow('No. Transaksi', record.transaction_number),
    portalRow('Saldo Akhir', money(record.balance_after)),
  ],
})

export function billsSummary(data: JsonMap): PortalRow[] {
  const kpi = asJsonMap(data.kpi)
  return [
    portalRow('Total Tagihan', money(kpi.totalTagihan)),
    portalRow('Subsidi / Beasiswa', money(kpi.totalPotonganBeasiswa)),
    portalRow('Sudah Dibayarkan', money(kpi.totalDibayar)),
    portalRow('Sisa Belum Dibayar', money(kpi.totalSisaTagihan)),
  ]
}

export function billEntry(bill: JsonMap): PortalEntry {
  const status = textOr(bill.status, '').toLowerCase()
  const isWaived = status === 'waived' || isNothing(bill.final_amount)
  const isPaid = isWaived || status === 'lunas' || isNothing(bill.remaining_amount)
  const discount = parseAmount(bill.scholarship_amount)
  const tariff = parseAmount(bill.original_amount) || parseAmount(bill.final_amount) + discount
  return {
    title: textOr(bill.category_name),
    status: isWaived ? 'Bebas Biaya (Beasiswa)' : isPaid ? 'Lunas' : 'Belum Lunas',
    rows: [
      portalRow('No. Invoice', bill.invoice_number),
      ...rowIfKnown('Bulan ke', bill.billing_month),
      portalRow('Jatuh Tempo', formatDateShortId(bill.due_date)),
      portalRow('Tarif Normal', formatRupiah(tariff)),
      portalRow('Potongan Beasiswa', discount > 0 ? `- ${formatRupiah(discount)}` : '-'),
      portalRow('Tagihan Akhir', money(bill.final_amount)),
      portalRow('Sudah Dibayar', money(bill.paid_amount)),
      portalRow('Sisa Tagihan', money(bill.remaining_amount)),
    ],
  }
}

/** An amount that the school leaves out does not count as 0. */
const isNothing = (amount: unknown) => /\d/.test(textOr(amount, '')) && parseAmount(amount) === 0

export function paymentEntries(data: JsonMap): PortalEntry[] {
  const { pembayaran } = asJsonMap(data.tagihan)
  if (!Array.isArray(pembayaran)) return []
  return pembayaran.map(asJsonMap).map(payment => ({
    title: `Pembayaran ${money(payment.total_payment)}`,
    status: textOr(payment.payment_status, 'Berhasil'),
    rows: [
      portalRow('Tanggal Bayar', formatDateShortId(payment.payment_date)),
      portalRow('No. Kuitansi', payment.receipt_number),
      portalRow('Metode', payment.payment_method, 'Tunai Loket'),
    ],
  }))
}

const scopes: Readonly<Record<string, string>> = {
  FULL: 'Semua Pos Biaya',
  SPP: 'Khusus SPP Bulanan',
  SYAHRIYAH: 'Khusus Syahriyah',
}

export function scholarshipEntry(record: JsonMap): PortalEntry {
  const { scholarship_type, tipe_potongan, nominal_potongan, tanggal_selesai } = record
  const isPercentage = textOr(tipe_potongan, '').toLowerCase() === 'persen'
  const discount = isPercentage ? `Diskon ${portalNumber(nominal_potongan)}%` : money(nominal_potongan)
  const end = textOr(tanggal_selesai, '') ? formatDateShortId(tanggal_selesai) : 'Seterusnya'
  return {
    title: textOr(record.nama_beasiswa),
    status: textOr(record.status, 'AKTIF').toUpperCase(),
    rows: [
      portalRow('Penyelenggara', record.penyelenggara, 'YAYASAN'),
      portalRow('Nilai Potongan', scholarship_type === 'FULL' ? 'Bebas Biaya 100% (Penuh)' : discount),
      portalRow('Berlaku Untuk', scopes[String(scholarship_type)], 'Sebagian Pos'),
      portalRow(
        'Tahun Ajaran / Semester',
        withSemester(textOr(record.tahun_ajaran, 'Semua Periode'), record.semester),
      ),
      portalRow('Masa Berlaku', `${formatDateShortId(record.tanggal_mulai)} s/d ${end}`),
      ...rowIfKnown('Catatan', record.keterangan),
    ],
  }
}
