import UpdateIcon from '@mui/icons-material/Update'
import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import type { ReactNode } from 'react'
import { tintOf } from '@/ui/pieces'
import styles from './input.module.css'

interface ExtensionDialogProps {
  title: string
  /** Shown because the list renews itself: another card may have moved under the finger. */
  student: string
  accent: string
  onSave: () => void
  onCancel: () => void
  /** The entries, side by side where there is room. */
  children: ReactNode
}

export function ExtensionDialog(props: ExtensionDialogProps) {
  const { title, student, accent, onSave, onCancel, children } = props
  return (
    <div style={tintOf(accent)}>
      <DialogTitle className={styles.dialogTitle}>
        <UpdateIcon />
        {title}
      </DialogTitle>
      <DialogContent className={styles.extension}>
        <b>{student}</b>
        {children}
      </DialogContent>
      <DialogActions>
        <Button onClick={onCancel}>Batal</Button>
        <Button variant="contained" className={styles.tinted} onClick={onSave}>
          Simpan
        </Button>
      </DialogActions>
    </div>
  )
}
