import ErrorIcon from '@mui/icons-material/ErrorOutlineOutlined'
import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import styles from './payment.module.css'

export function TransaksiGagalDialog({ reason, close }: { reason: string; close: () => void }) {
  return (
    <>
      <DialogTitle className={styles.title}>
        <ErrorIcon className={styles.errorIcon} /> Transaksi Gagal
      </DialogTitle>
      <DialogContent>{reason}</DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>OK</Button>
      </DialogActions>
    </>
  )
}
