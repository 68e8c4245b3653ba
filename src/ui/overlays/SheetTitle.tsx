import CloseIcon from '@mui/icons-material/Close'
import IconButton from '@mui/material/IconButton'
import type { ReactNode } from 'react'
import styles from './overlays.module.css'

interface SheetTitleProps {
  title: string
  /** While something is being saved. */
  disabled?: boolean
  /** Left out where a choice closes the sheet. */
  onClose?: () => void
  /** The actions beside it. */
  children?: ReactNode
}

export function SheetTitle({ title, disabled, onClose, children }: SheetTitleProps) {
  return (
    <header className={styles.title}>
      <h2>{title}</h2>
      <div>
        {children}
        {onClose && (
          <IconButton aria-label="Tutup" edge="end" disabled={disabled} onClick={onClose}>
            <CloseIcon />
          </IconButton>
        )}
      </div>
    </header>
  )
}
