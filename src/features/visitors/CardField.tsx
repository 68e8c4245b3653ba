import ClearIcon from '@mui/icons-material/Close'
import IconButton from '@mui/material/IconButton'
import OutlinedInput from '@mui/material/OutlinedInput'
import type { Ref } from 'react'
import styles from './visitors.module.css'

interface CardFieldProps {
  ref?: Ref<HTMLInputElement>
  text: string
  onText: (text: string) => void
  hint: string
  /** Called by Enter. Without it Enter does nothing, because card readers press it after each number. */
  onSubmit?: () => void
}

/** Takes the number of a card from a USB reader or by hand. */
export function CardField({ ref, text, onText, hint, onSubmit }: CardFieldProps) {
  return (
    <OutlinedInput
      fullWidth
      inputRef={ref}
      value={text}
      placeholder={hint}
      className={styles.cardField}
      inputProps={{ 'aria-label': hint.replace('...', ''), autoComplete: 'off', spellCheck: false }}
      endAdornment={
        text && (
          <IconButton edge="end" aria-label="Hapus nomor kartu" onClick={() => onText('')}>
            <ClearIcon />
          </IconButton>
        )
      }
      onChange={event => onText(event.target.value)}
      // The next card replaces a number that stands here, also when it is the same card held twice.
      onFocus={event => event.target.select()}
      onKeyDown={event => {
        if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return
        event.preventDefault()
        event.target.select()
        onSubmit?.()
      }}
    />
  )
}
