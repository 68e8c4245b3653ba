import CloseIcon from '@mui/icons-material/Close'
import SearchIcon from '@mui/icons-material/Search'
import CircularProgress from '@mui/material/CircularProgress'
import { type Ref, useImperativeHandle, useRef } from 'react'
import styles from './search-field.module.css'

interface SearchFieldProps {
  ref?: Ref<HTMLInputElement>
  text: string
  /** Gets each change, and the empty text from the button that clears it. */
  onText: (text: string) => void
  /** What one may search for, as in "Cari nama atau NIS...". */
  label: string
  isSearching?: boolean
  /** For owners that search when Enter is pressed; the keyboard of a phone closes then. */
  onSubmit?: () => void
}

/** The one search field. Enter never sends the form in which it stands. */
export function SearchField({ ref, text, onText, label, isSearching, onSubmit }: SearchFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  useImperativeHandle(ref, () => input.current as HTMLInputElement, [])
  return (
    <div className={styles.field}>
      <span className={styles.icon}>
        {isSearching ? <CircularProgress size={18} aria-label="Mencari" /> : <SearchIcon />}
      </span>
      <input
        ref={input}
        value={text}
        placeholder={label}
        aria-label={label.replace(/(\.{3}|…)$/, '')}
        autoComplete="off"
        enterKeyHint="search"
        onChange={event => onText(event.target.value)}
        onKeyDown={event => {
          if (event.key !== 'Enter') return
          event.preventDefault()
          if (!onSubmit) return
          event.currentTarget.blur()
          onSubmit()
        }}
      />
      {text && (
        <button
          type="button"
          aria-label="Hapus pencarian"
          onClick={() => {
            onText('')
            input.current?.focus()
          }}
        >
          <CloseIcon />
        </button>
      )}
    </div>
  )
}
