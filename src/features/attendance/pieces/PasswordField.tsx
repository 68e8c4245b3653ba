import LockIcon from '@mui/icons-material/LockOutlined'
import HiddenIcon from '@mui/icons-material/VisibilityOffOutlined'
import VisibleIcon from '@mui/icons-material/VisibilityOutlined'
import IconButton from '@mui/material/IconButton'
import InputAdornment from '@mui/material/InputAdornment'
import TextField from '@mui/material/TextField'
import { useState } from 'react'

interface PasswordFieldProps {
  label: string
  value: string
  onChange: (value: string) => void
  disabled?: boolean
  error?: string | null
}

export function PasswordField({ label, value, onChange, disabled, error }: PasswordFieldProps) {
  const [isObscured, setObscured] = useState(true)
  return (
    <TextField
      label={label}
      type={isObscured ? 'password' : 'text'}
      autoComplete="current-password"
      autoFocus
      fullWidth
      value={value}
      disabled={disabled}
      error={!!error}
      helperText={error}
      onChange={event => onChange(event.target.value)}
      slotProps={{
        input: {
          startAdornment: (
            <InputAdornment position="start">
              <LockIcon />
            </InputAdornment>
          ),
          endAdornment: (
            <InputAdornment position="end">
              <IconButton
                aria-label={isObscured ? 'Tampilkan password' : 'Sembunyikan password'}
                disabled={disabled}
                onClick={() => setObscured(!isObscured)}
              >
                {isObscured ? <HiddenIcon /> : <VisibleIcon />}
              </IconButton>
            </InputAdornment>
          ),
        },
      }}
    />
  )
}
