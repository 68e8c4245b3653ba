/*
 * Keeps what is being typed apart from the search the owner has applied. Typing changes only the
 * local text; submitting or clearing reports it, and a different search coming back from the owner
 * replaces the text.
 */
import CloseIcon from '@mui/icons-material/Close'
import SearchIcon from '@mui/icons-material/Search'
import { useRef, useState } from 'react'
import styles from './bar.module.css'

interface SearchFieldProps {
  search: string
  onSearch: (search: string) => void
}

/** Reports a search when it is submitted or cleared, not on each key: some owners ask the server. */
export function SearchField({ search, onSearch }: SearchFieldProps) {
  const [text, setText] = useState(search)
  const [shownSearch, setShownSearch] = useState(search)
  const input = useRef<HTMLInputElement>(null)
  // Setting state while rendering makes React render again at once, and updating `shownSearch`
  // ends the loop. Typed text survives as long as `search` stays the same.
  if (search !== shownSearch) {
    setShownSearch(search)
    setText(search)
  }
  return (
    <form
      className={styles.search}
      onSubmit={event => {
        event.preventDefault()
        // Leaving the field also puts away the phone's keyboard.
        input.current?.blur()
        onSearch(text.trim())
      }}
    >
      <SearchIcon />
      <input
        ref={input}
        value={text}
        enterKeyHint="search"
        autoComplete="off"
        placeholder="Cari santri / NIS..."
        aria-label="Cari santri atau NIS"
        onChange={event => setText(event.target.value)}
      />
      {text && (
        <button
          type="button"
          aria-label="Hapus pencarian"
          onClick={() => {
            // Needed besides `onSearch`: if the text was never submitted, `search` is already
            // empty and its unchanged value would not clear the field.
            setText('')
            onSearch('')
          }}
        >
          <CloseIcon />
        </button>
      )}
    </form>
  )
}
