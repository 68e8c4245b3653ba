import type { ReactNode } from 'react'
import styles from './choice-chip.module.css'
import { tintOf } from './tint'

interface ChoiceChipProps {
  label: string
  selected: boolean
  icon?: ReactNode
  /** The brand's when not given. */
  color?: string
  disabled?: boolean
  onClick: () => void
}

/** One of a few choices that stand side by side. */
export function ChoiceChip({ label, selected, icon, color, disabled, onClick }: ChoiceChipProps) {
  return (
    <button
      type="button"
      className={styles.choice}
      style={color ? tintOf(color) : undefined}
      data-tinted={color !== undefined}
      aria-pressed={selected}
      disabled={disabled}
      onClick={onClick}
    >
      {icon}
      {label}
    </button>
  )
}
