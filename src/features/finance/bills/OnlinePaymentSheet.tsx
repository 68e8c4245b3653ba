import TransferIcon from '@mui/icons-material/AccountBalanceOutlined'
import KeyIcon from '@mui/icons-material/KeyOutlined'
import QrIcon from '@mui/icons-material/QrCode'
import Button from '@mui/material/Button'
import { formatRupiah } from '@/core/numbers'
import { SheetTitle } from '@/ui/overlays'
import { ColorTag, IconTile } from '@/ui/pieces'
import styles from '../finance.module.css'
import type { TagihanModel } from './bills'
import billStyles from './bills.module.css'

const methods = [
  {
    icon: <TransferIcon />,
    title: 'Transfer Bank',
    text: 'Transfer manual melalui Teller, ATM, atau Mobile Banking.',
  },
  {
    icon: <KeyIcon />,
    title: 'Virtual Account (VA)',
    text: 'Pembayaran instan dengan nomor rekening unik per santri.',
  },
  {
    icon: <QrIcon />,
    title: 'QRIS (QR Code)',
    text: 'Scan QR menggunakan aplikasi e-wallet atau M-Banking.',
  },
]

/** Bills cannot be paid here yet: it only tells what will come. */
export function OnlinePaymentSheet({ bill, close }: { bill: TagihanModel; close: () => void }) {
  return (
    <>
      <SheetTitle title="Pilihan Pembayaran" onClose={close} />
      <div className={styles.sheet}>
        <b className={billStyles.owedFor}>
          Tagihan: {bill.categoryName ?? '-'} ({formatRupiah(bill.remainingAmount)})
        </b>
        <p>
          Metode pembayaran online untuk tagihan ini sedang dipersiapkan dan akan segera tersedia. Berikut
          metode yang akan didukung:
        </p>
        <ul className={billStyles.methods}>
          {methods.map(({ icon, title, text }) => (
            <li key={title}>
              <IconTile>{icon}</IconTile>
              <span>
                <b>{title}</b>
                {text}
              </span>
              <ColorTag label="Segera" color="#765A1B" />
            </li>
          ))}
        </ul>
        <div className={styles.actions}>
          <Button variant="contained" onClick={close}>
            Tutup
          </Button>
        </div>
      </div>
    </>
  )
}
