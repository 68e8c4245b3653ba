import ChevronIcon from '@mui/icons-material/ChevronRight'
import CircularProgress from '@mui/material/CircularProgress'
import Switch from '@mui/material/Switch'
import { type ReactNode, useId } from 'react'
import { IconTile } from './IconTile'
import styles from './rows.module.css'

interface RowProps {
  icon?: ReactNode
  title: string
  text: string
}

/** Leads somewhere, or does something; `isBusy` while that is under way. */
export function ActionRow({ isBusy = false, run, ...row }: RowProps & { isBusy?: boolean; run: () => void }) {
  return (
    <button type="button" className={styles.row} disabled={isBusy} onClick={run}>
      <RowText {...row} />
      {isBusy ? <CircularProgress size={20} aria-hidden /> : <ChevronIcon className={styles.chevron} />}
    </button>
  )
}

interface SwitchRowProps extends RowProps {
  checked: boolean
  disabled?: boolean
  onChange: (checked: boolean) => void
}

/** The whole row switches: a thumb does not have to meet the small knob. */
export function SwitchRow({ checked, disabled = false, onChange, ...row }: SwitchRowProps) {
  const id = useId()
  return (
    <label htmlFor={id} className={styles.row} data-off={disabled || !checked || undefined}>
      <RowText {...row} id={id} />
      <Switch
        checked={checked}
        disabled={disabled}
        onChange={(_event, next) => onChange(next)}
        slotProps={{ input: { id, 'aria-labelledby': `${id}title`, 'aria-describedby': `${id}text` } }}
      />
    </label>
  )
}

function RowText({ icon, title, text, id = '' }: RowProps & { id?: string }) {
  return (
    <>
      {icon && <IconTile>{icon}</IconTile>}
      <span className={styles.text}>
        <strong id={id && `${id}title`}>{title}</strong>
        <span id={id && `${id}text`}>{text}</span>
      </span>
    </>
  )
}
