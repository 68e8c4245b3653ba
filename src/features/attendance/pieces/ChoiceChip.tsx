import type { ReactNode } from 'react'
import styles from './pieces.module.css'

interface ChoiceChipProps {
  label: string
  selected: boolean
  icon?: ReactNode
  disabled?: boolean
  onClick: () => void
}

export function ChoiceChip({ label, selected, icon, disabled, onClick }: ChoiceChipProps) {
  return (
    <button
      type="button"
      className={styles.choice}
      aria-pressed={selected}
      disabled={disabled}
      onClick={onClick}
    >
      {icon}
      {label}
    </button>
  )
}
