import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import styles from './pieces.module.css'

interface FilterChipButtonProps {
  icon: ReactNode
  label: string
  active?: boolean
  onClick: () => void
}

/** Shows what is chosen, and opens the choice. */
export function FilterChipButton({ icon, label, active = false, onClick }: FilterChipButtonProps) {
  return (
    <button type="button" className={styles.filter} data-active={active} onClick={onClick}>
      {icon}
      <span>{label}</span>
      <ArrowDropDownIcon />
    </button>
  )
}

export function InfoBanner({ text }: { text: string }) {
  return (
    <p className={styles.banner} role="status">
      <InfoIcon />
      {text}
    </p>
  )
}

/** Stands where the list has no rows. */
export function RiwayatMessageBox({ text, onRetry }: { text: string; onRetry?: () => void }) {
  return (
    <div className={styles.message}>
      <p>{text}</p>
      {onRetry && <Button onClick={onRetry}>Coba Lagi</Button>}
    </div>
  )
}
