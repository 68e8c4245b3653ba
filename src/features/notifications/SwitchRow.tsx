import Switch from '@mui/material/Switch'
import { type ReactNode, useId } from 'react'
import styles from './notification-settings.module.css'

interface SwitchRowProps {
  icon: ReactNode
  title: string
  text: string
  checked: boolean
  disabled?: boolean
  onChange: (checked: boolean) => void
}

/** The whole row switches: a thumb does not have to meet the small knob. */
export function SwitchRow({ icon, title, text, checked, disabled = false, onChange }: SwitchRowProps) {
  const id = useId()
  return (
    <label htmlFor={id} className={styles.row} data-disabled={disabled}>
      <span className={styles.icon} aria-hidden>
        {icon}
      </span>
      <span className={styles.text}>
        <strong id={`${id}title`}>{title}</strong>
        <span id={`${id}text`}>{text}</span>
      </span>
      <Switch
        checked={checked}
        disabled={disabled}
        onChange={(_event, next) => onChange(next)}
        slotProps={{ input: { id, 'aria-labelledby': `${id}title`, 'aria-describedby': `${id}text` } }}
      />
    </label>
  )
}
