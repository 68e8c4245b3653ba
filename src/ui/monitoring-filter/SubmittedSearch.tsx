import { useState } from 'react'
import { SearchField } from '../search-field'

interface SubmittedSearchProps {
  search: string
  onSearch: (search: string) => void
}

/** Reports a search when it is submitted or cleared, not on each key: some owners ask the server. */
export function SubmittedSearch({ search, onSearch }: SubmittedSearchProps) {
  const [text, setText] = useState(search)
  const [shownSearch, setShownSearch] = useState(search)
  if (search !== shownSearch) {
    setShownSearch(search)
    setText(search)
  }
  return (
    <SearchField
      label="Cari santri / NIS..."
      text={text}
      onText={next => {
        setText(next)
        if (!next && search) onSearch('')
      }}
      onSubmit={() => onSearch(text.trim())}
    />
  )
}
