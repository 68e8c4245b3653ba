import LockIcon from '@mui/icons-material/LockOutlined'
import HiddenIcon from '@mui/icons-material/VisibilityOffOutlined'
import VisibleIcon from '@mui/icons-material/VisibilityOutlined'
import IconButton from '@mui/material/IconButton'
import OutlinedInput, { type OutlinedInputProps } from '@mui/material/OutlinedInput'
import Select from '@mui/material/Select'
import { type ReactNode, useId, useState } from 'react'
import styles from './pieces.module.css'

interface EntryProps {
  label: string
  value: string
  disabled?: boolean
  onChange: (value: string) => void
  /** Why the value was refused. */
  problem?: string | null
}

type TextEntryProps = EntryProps &
  Pick<OutlinedInputProps, 'type' | 'placeholder' | 'startAdornment' | 'endAdornment' | 'inputProps'>

export function TextEntry({ label, problem, onChange, inputProps, ...input }: TextEntryProps) {
  const id = useId()
  const problemId = `${id}-problem`
  return (
    <Entry id={id} label={label}>
      <OutlinedInput
        id={id}
        error={!!problem}
        inputProps={{ ...inputProps, 'aria-describedby': problem ? problemId : undefined }}
        onChange={event => onChange(event.target.value)}
        {...input}
      />
      {problem && (
        <p id={problemId} className={styles.problem}>
          {problem}
        </p>
      )}
    </Entry>
  )
}

/** Also opens the keyboard: a password is the only thing that its dialog asks for. */
export function PasswordEntry(props: EntryProps) {
  const [isObscured, setObscured] = useState(true)
  return (
    <TextEntry
      {...props}
      type={isObscured ? 'password' : 'text'}
      inputProps={{ autoComplete: 'current-password', autoCapitalize: 'none', autoFocus: true }}
      startAdornment={<LockIcon />}
      endAdornment={
        <IconButton
          edge="end"
          aria-label={isObscured ? 'Tampilkan password' : 'Sembunyikan password'}
          disabled={props.disabled}
          onClick={() => setObscured(!isObscured)}
        >
          {isObscured ? <HiddenIcon /> : <VisibleIcon />}
        </IconButton>
      }
    />
  )
}

export function SelectEntry({ label, options, onChange, ...rest }: EntryProps & { options: string[] }) {
  const id = useId()
  return (
    <Entry id={id} label={label}>
      <Select native id={id} onChange={event => onChange(event.target.value)} {...rest}>
        {options.map(each => (
          <option key={each}>{each}</option>
        ))}
      </Select>
    </Entry>
  )
}

function Entry({ id, label, children }: { id: string; label: string; children: ReactNode }) {
  return (
    <div className={styles.entry}>
      <label htmlFor={id}>{label}</label>
      {children}
    </div>
  )
}
