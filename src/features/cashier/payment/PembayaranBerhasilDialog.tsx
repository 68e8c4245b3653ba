import CheckCircleIcon from '@mui/icons-material/CheckCircle'
import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { formatRupiahSymbol } from '@/core/numbers'
import { formatWib } from '@/core/time'
import { buildDetailRow } from '@/ui/details'
import { tintOf } from '@/ui/pieces'
import type { Receipt, Sale } from './payment'
import styles from './payment.module.css'

interface PembayaranBerhasilDialogProps {
  sale: Sale
  receipt: Receipt
  paidAt: Date
  close: () => void
}

export function PembayaranBerhasilDialog({ sale, receipt, paidAt, close }: PembayaranBerhasilDialogProps) {
  const { transactionNumber, holder, balanceAfter } = receipt
  return (
    <>
      <DialogTitle className={styles.paid} style={tintOf('#0B7A43')}>
        <CheckCircleIcon />
        <span>Pembayaran Berhasil!</span>
      </DialogTitle>
      <DialogContent className={styles.receipt}>
        <section>
          {buildDetailRow('Ref No', transactionNumber)}
          {buildDetailRow('Waktu', formatWib(paidAt, 'dd MMM yyyy, HH:mm'))}
          {buildDetailRow('Merchant', sale.merchant.merchantName || 'Toko')}
          {buildDetailRow('Siswa', holder.namaLengkap)}
          {buildDetailRow('NIS', holder.nis)}
        </section>
        <ul>
          {sale.lines.map(({ product, quantity }) => (
            <li key={product.id}>
              <span>
                {formatRupiahSymbol(product.price)} x{quantity}
              </span>
              <span>{formatRupiahSymbol(product.price * quantity)}</span>
            </li>
          ))}
        </ul>
        <section>
          {buildDetailRow('TOTAL BAYAR', formatRupiahSymbol(sale.total), { bold: true })}
          {buildDetailRow('Sisa Saldo', formatRupiahSymbol(balanceAfter))}
        </section>
      </DialogContent>
      <DialogActions>
        <Button variant="contained" fullWidth onClick={() => close()}>
          Selesai
        </Button>
      </DialogActions>
    </>
  )
}
