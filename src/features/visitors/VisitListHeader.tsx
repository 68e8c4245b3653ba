import RefreshIcon from '@mui/icons-material/Refresh'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { ChoiceChip, Strip } from '@/ui/pieces'
import { SearchField } from '@/ui/search-field'
import styles from './visitors.module.css'

interface VisitListHeaderProps<V extends string> {
  search: string
  hint: string
  /** Gets each change, and the empty text from the button that clears it. */
  onSearch: (text: string) => void
  onSubmit?: () => void
  options: readonly { label: string; value: V }[]
  selected: V
  onFilter: (value: V) => void
  stats: string
  onReload: () => void
}

/** Stands above the desk's lists. */
export function VisitListHeader<V extends string>(props: VisitListHeaderProps<V>) {
  const { search, hint, onSearch, onSubmit, options, selected, onFilter, stats, onReload } = props
  return (
    <div className={styles.header}>
      <div className={styles.searching}>
        <SearchField label={hint} text={search} onText={onSearch} onSubmit={onSubmit} />
        <Tooltip title="Muat Ulang">
          <IconButton color="primary" onClick={onReload}>
            <RefreshIcon />
          </IconButton>
        </Tooltip>
      </div>
      <Strip>
        {options.map(({ label, value }) => (
          <ChoiceChip
            key={value}
            label={label}
            selected={value === selected}
            onClick={() => value !== selected && onFilter(value)}
          />
        ))}
      </Strip>
      {stats && <span className={styles.stats}>{stats}</span>}
    </div>
  )
}
