import HiddenIcon from '@mui/icons-material/VisibilityOffOutlined'
import VisibleIcon from '@mui/icons-material/VisibilityOutlined'
import IconButton from '@mui/material/IconButton'
import OutlinedInput from '@mui/material/OutlinedInput'
import { type ReactNode, useId, useState } from 'react'
import styles from './account.module.css'

interface PasswordEntryProps {
  label: string
  name: string
  placeholder?: string
  icon: ReactNode
  autoComplete: 'current-password' | 'new-password'
  disabled: boolean
  autoFocus?: boolean
}

export function PasswordEntry({ label, icon, disabled, autoFocus, ...input }: PasswordEntryProps) {
  const id = useId()
  const [isShown, setShown] = useState(false)
  return (
    <div className={styles.entry}>
      <label htmlFor={id}>{label}</label>
      <OutlinedInput
        id={id}
        fullWidth
        type={isShown ? 'text' : 'password'}
        disabled={disabled}
        autoFocus={autoFocus}
        startAdornment={icon}
        endAdornment={
          <IconButton
            edge="end"
            aria-label={isShown ? 'Sembunyikan password' : 'Tampilkan password'}
            disabled={disabled}
            onClick={() => setShown(!isShown)}
          >
            {isShown ? <VisibleIcon /> : <HiddenIcon />}
          </IconButton>
        }
        inputProps={{ ...input, autoCapitalize: 'none', autoCorrect: 'off', spellCheck: false }}
      />
    </div>
  )
}
