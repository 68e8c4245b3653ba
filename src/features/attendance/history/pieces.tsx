import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown'
import EventBusyIcon from '@mui/icons-material/EventBusyOutlined'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import type { ReactNode } from 'react'
import { ListMessage } from '@/ui/lists'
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
  const retry = onRetry && { label: 'Coba Lagi', icon: <RefreshIcon />, run: onRetry }
  return <ListMessage icon={<EventBusyIcon />} title={text} action={retry} />
}
