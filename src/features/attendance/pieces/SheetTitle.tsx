import CloseIcon from '@mui/icons-material/Close'
import IconButton from '@mui/material/IconButton'
import styles from './pieces.module.css'

interface SheetTitleProps {
  title: string
  disabled?: boolean
  onClose: () => void
}

export function SheetTitle({ title, disabled, onClose }: SheetTitleProps) {
  return (
    <div className={styles.sheetTitle}>
      <h2>{title}</h2>
      <IconButton aria-label="Tutup" disabled={disabled} onClick={onClose}>
        <CloseIcon />
      </IconButton>
    </div>
  )
}
