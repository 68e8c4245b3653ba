import ErrorOutlined from '@mui/icons-material/ErrorOutlined'
import LockOutlined from '@mui/icons-material/LockOutlined'
import Visibility from '@mui/icons-material/Visibility'
import VisibilityOff from '@mui/icons-material/VisibilityOff'
import Button, { type ButtonProps } from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import IconButton from '@mui/material/IconButton'
import OutlinedInput from '@mui/material/OutlinedInput'
import { type InputHTMLAttributes, type ReactNode, useId, useState } from 'react'
import styles from './entries.module.css'

interface EntryProps extends Omit<InputHTMLAttributes<HTMLInputElement>, 'color' | 'size'> {
  label: string
  icon: ReactNode
  /** Why the text was refused. */
  problem?: string | null
  end?: ReactNode
}

/** A text field with its label above it. */
export function TextEntry({ label, icon, problem, end, disabled, ...input }: EntryProps) {
  const id = useId()
  return (
    <div className={styles.entry}>
      <label htmlFor={id}>{label}</label>
      <OutlinedInput
        id={id}
        fullWidth
        disabled={disabled}
        error={!!problem}
        startAdornment={icon}
        endAdornment={end}
        inputProps={{
          autoCapitalize: 'none',
          autoCorrect: 'off',
          spellCheck: false,
          'aria-describedby': problem ? `${id}-problem` : undefined,
          ...input,
        }}
      />
      {problem && (
        <p id={`${id}-problem`} className={styles.problem}>
          {problem}
        </p>
      )}
    </div>
  )
}

export function PasswordEntry(props: Omit<EntryProps, 'icon' | 'end' | 'type'>) {
  const [isShown, setShown] = useState(false)
  return (
    <TextEntry
      {...props}
      icon={<LockOutlined />}
      type={isShown ? 'text' : 'password'}
      end={
        <IconButton
          edge="end"
          aria-label={isShown ? 'Sembunyikan password' : 'Tampilkan password'}
          onClick={() => setShown(!isShown)}
        >
          {isShown ? <VisibilityOff /> : <Visibility />}
        </IconButton>
      }
    />
  )
}

/** Shows a small ring, and cannot be pressed, while its work is under way. */
export function BusyButton({ isBusy, disabled, children, ...button }: ButtonProps & { isBusy: boolean }) {
  return (
    <Button variant="contained" fullWidth {...button} className={styles.action} disabled={isBusy || disabled}>
      {isBusy ? <CircularProgress size={22} color="inherit" aria-label="Memproses" /> : children}
    </Button>
  )
}

export function ErrorBox({ text }: { text: string }) {
  return (
    <p className={styles.error} role="alert">
      <ErrorOutlined fontSize="small" />
      {text}
    </p>
  )
}
