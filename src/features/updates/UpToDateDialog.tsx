/*
 * Tells people that they have the newest version and leaves the closing to the caller, whose
 * function the button runs.
 */
import Check from '@mui/icons-material/Check'
import Button from '@mui/material/Button'
import styles from './updates.module.css'

interface UpToDateDialogProps {
  /**
   * Shown behind a "v", so it has to come without one: "1.0.5" reads "v1.0.5".
   */
  version: string
  build: number
  close: () => void
}

export function UpToDateDialog({ version, build, close }: UpToDateDialogProps) {
  return (
    <div className={styles.dialog}>
      <div className={styles.badge}>
        <Check fontSize="inherit" />
      </div>
      <h2>Aplikasi anda versi terbaru</h2>
      <p>{`Corvanta v${version} (Build ${build}) sudah merupakan versi terbaru dan siap digunakan.`}</p>
      <Button variant="contained" fullWidth onClick={close}>
        Tutup
      </Button>
    </div>
  )
}
