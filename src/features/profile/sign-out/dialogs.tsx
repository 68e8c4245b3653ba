import PurgeIcon from '@mui/icons-material/CleaningServicesOutlined'
import DeleteIcon from '@mui/icons-material/DeleteForeverOutlined'
import SyncIcon from '@mui/icons-material/Sync'
import WarningIcon from '@mui/icons-material/WarningAmberRounded'
import Button from '@mui/material/Button'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import type { Close } from '@/ui/overlays'
import styles from './sign-out.module.css'

export type SignOutChoice = 'sync_now' | 'purge_and_logout' | 'force_logout' | 'cancel'

interface DialogProps<T> {
  /** How many records wait for upload. */
  count: number
  close: Close<T>
}

type UnsyncedDataDialogProps = DialogProps<SignOutChoice> & { mayPurge: boolean }

export function UnsyncedDataDialog({ count, mayPurge, close }: UnsyncedDataDialogProps) {
  return (
    <>
      <DialogTitle className={styles.title}>
        <WarningIcon className={styles.warning} />
        Data Belum Tersinkron
      </DialogTitle>
      <DialogContent className={styles.text}>
        <strong>Terdapat {count} transaksi offline yang belum diunggah ke server.</strong>
        <p>
          Jika Anda keluar sekarang, data ini berisiko tertukar atau hilang saat petugas lain login di HP ini.
        </p>
        <p>Disarankan untuk melakukan Sinkronisasi sekarang.</p>
      </DialogContent>
      <div className={styles.actions}>
        <Button onClick={() => close('cancel')}>Batal</Button>
        <Button onClick={() => close('force_logout')}>Tetap Keluar</Button>
        {mayPurge && (
          <Button
            variant="outlined"
            color="error"
            startIcon={<PurgeIcon />}
            onClick={() => close('purge_and_logout')}
          >
            Bersihkan & Keluar
          </Button>
        )}
        <Button variant="contained" startIcon={<SyncIcon />} onClick={() => close('sync_now')}>
          Sync Sekarang
        </Button>
      </div>
    </>
  )
}

export function PurgeDialog({ count, close }: DialogProps<boolean>) {
  return (
    <>
      <DialogTitle className={styles.title}>
        <DeleteIcon color="error" />
        Konfirmasi Pembersihan
      </DialogTitle>
      <DialogContent className={styles.text}>
        Apakah Anda yakin ingin menghapus {count} data transaksi offline yang tersangkut di HP ini dan
        langsung keluar akun?
        <p>Data yang dihapus tidak dapat dipulihkan kembali.</p>
      </DialogContent>
      <div className={styles.actions}>
        <Button onClick={() => close(false)}>Batal</Button>
        <Button variant="contained" color="error" onClick={() => close(true)}>
          Ya, Bersihkan & Keluar
        </Button>
      </div>
    </>
  )
}
