import Button from '@mui/material/Button'
import { formatRupiah } from '@/core/numbers'
import { buildDetailRow } from '@/ui/details'
import { type Close, SheetTitle } from '@/ui/overlays'
import type { Student } from '../student'
import type { Deposit } from './deposit'
import styles from './deposit.module.css'
import { QrisPanel, TransferPanel, VirtualAccountPanel } from './panels'

interface InstruksiPembayaranSheetProps {
  deposit: Deposit
  student: Student
  /** Closes with true when somebody says that the money has been paid. */
  close: Close<true>
}

export function InstruksiPembayaranSheet({ deposit, student, close }: InstruksiPembayaranSheetProps) {
  const { method, amount } = deposit
  return (
    <>
      <SheetTitle title="Instruksi Pembayaran" onClose={() => close()} />
      <div className={styles.sheet}>
        <section className={styles.summary}>
          <small>NOMINAL SETORAN</small>
          <strong>{formatRupiah(amount)}</strong>
          {buildDetailRow('Santri', student.name || 'Santri')}
          {buildDetailRow('NIS', student.nis || '-')}
        </section>
        {method === 'transfer' && <TransferPanel />}
        {method === 'va' && <VirtualAccountPanel nis={student.nis} />}
        {method === 'qris' && <QrisPanel amount={amount} />}
        <Button variant="contained" fullWidth onClick={() => close(true)}>
          Saya Sudah Bayar
        </Button>
      </div>
    </>
  )
}
