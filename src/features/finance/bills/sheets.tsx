import Button from '@mui/material/Button'
import { formatRupiah } from '@/core/numbers'
import type { Container } from '@/core/state'
import { buildDetailRow } from '@/ui/details'
import { overlaysProvider } from '@/ui/overlays'
import { DetailSheet } from '../DetailSheet'
import type { PembayaranModel, TagihanModel } from './bills'
import { OnlinePaymentSheet } from './OnlinePaymentSheet'

export async function showBillDetail(container: Container, bill: TagihanModel): Promise<void> {
  const { categoryName, invoiceNumber, status, scholarshipAmount, remainingAmount, dueDate, notes } = bill
  const title = categoryName ?? 'Detail Tagihan'
  const wantsToPay = await container.get(overlaysProvider.notifier).sheet<boolean>(
    close => (
      <DetailSheet
        title={title}
        text={`Invoice: ${invoiceNumber}`}
        actions={
          <>
            <Button variant="outlined" onClick={() => close()}>
              Tutup
            </Button>
            {status !== 'LUNAS' && remainingAmount > 0 && (
              <Button variant="contained" onClick={() => close(true)}>
                Bayar
              </Button>
            )}
          </>
        }
      >
        {buildDetailRow('Tagihan Awal', formatRupiah(bill.originalAmount))}
        {scholarshipAmount > 0 && buildDetailRow('Potongan Beasiswa', `- ${formatRupiah(scholarshipAmount)}`)}
        {buildDetailRow('Total Tagihan', formatRupiah(bill.finalAmount))}
        {buildDetailRow('Sudah Dibayar', formatRupiah(bill.paidAmount))}
        {buildDetailRow('Sisa Tagihan', formatRupiah(remainingAmount), { bold: true })}
        {buildDetailRow('Jatuh Tempo', dueDate)}
        {notes && buildDetailRow('Catatan', notes)}
      </DetailSheet>
    ),
    { label: title, width: 560 },
  )
  if (wantsToPay) showOnlinePaymentInfo(container, bill)
}

export function showPaymentDetail(container: Container, payment: PembayaranModel): void {
  const { receiptNumber, paymentDate, paymentMethod, paymentStatus, totalPayment, notes } = payment
  void container.get(overlaysProvider.notifier).sheet(
    close => (
      <DetailSheet
        title="Detail Pembayaran"
        actions={
          <Button variant="contained" onClick={() => close()}>
            Tutup
          </Button>
        }
      >
        {buildDetailRow('No. Kuitansi', receiptNumber)}
        {buildDetailRow('Tanggal Bayar', paymentDate)}
        {buildDetailRow('Metode', paymentMethod ?? '-')}
        {buildDetailRow('Status', paymentStatus ?? '-')}
        {buildDetailRow('Nominal', formatRupiah(totalPayment), { bold: true })}
        {notes && buildDetailRow('Catatan', notes)}
      </DetailSheet>
    ),
    { label: 'Detail Pembayaran', width: 560 },
  )
}

export function showOnlinePaymentInfo(container: Container, bill: TagihanModel): void {
  void container
    .get(overlaysProvider.notifier)
    .sheet(close => <OnlinePaymentSheet bill={bill} close={close} />, {
      label: 'Pilihan Pembayaran',
      width: 560,
    })
}
