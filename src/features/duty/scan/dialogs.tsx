import SecurityIcon from '@mui/icons-material/Security'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import type { PatrolTarget } from '../patrol/patrol-scan'
import styles from './dialogs.module.css'

export function PermissionDialog({ close }: { close: (isAgreed: boolean) => void }) {
  return (
    <>
      <DialogTitle className={styles.title}>
        <SecurityIcon />
        Izin Diperlukan
      </DialogTitle>
      <DialogContent>
        Aplikasi memerlukan izin Kamera (untuk memindai QR code pos) dan GPS (untuk memverifikasi jarak lokasi
        pos) agar Anda dapat melakukan patroli.
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close(false)}>Batal</Button>
        <Button variant="contained" onClick={() => close(true)}>
          Setuju
        </Button>
      </DialogActions>
    </>
  )
}

interface PostInstructionsProps {
  target: PatrolTarget
  close: () => void
}

/** What there is to do at the post that the guard has chosen. */
export function PostInstructions({ target, close }: PostInstructionsProps) {
  const { postName, timeRange, keterangan } = target
  return (
    <>
      <DialogTitle className={styles.title}>
        <ShieldIcon />
        <span>{postName}</span>
      </DialogTitle>
      <DialogContent>
        {timeRange && <p className={styles.times}>Jam Patroli: {timeRange} WIB</p>}
        <h3 className={styles.heading}>Instruksi Tugas Khusus / SOP:</h3>
        <p className={styles.task}>{keterangan || 'Tidak ada instruksi khusus untuk pos ini.'}</p>
      </DialogContent>
      <DialogActions>
        <Button onClick={close}>Tutup</Button>
      </DialogActions>
    </>
  )
}
