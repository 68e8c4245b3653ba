import ExpandMoreIcon from '@mui/icons-material/ExpandMore'
import RefreshIcon from '@mui/icons-material/Refresh'
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { CardList, ListMessage } from '@/ui/lists'
import { SearchField } from '@/ui/search-field'
import styles from './finance.module.css'
import { type FoundRows, PAGE } from './found-rows'

interface FoundRecordsProps<T> {
  /** Names the list. */
  label: string
  /** What the records are called in "Menampilkan 15 dari 16 tagihan". */
  noun: string
  found: FoundRows<T>
  /** How many there are without any filter. */
  totalCount: number
  search: { label: string; text: string; onText: (text: string) => void }
  isFiltering: boolean
  onReset: () => void
  /** What else narrows the list, below the search field. */
  filters?: ReactNode
  /** Stands above the records where nothing else names them. */
  heading?: string
  /** Said when there are none, and when none fits the filter. */
  empty: { icon: ReactNode; none: string; noneFound: string }
  /** Draws a record as a `ListCard`. */
  card: (record: T, index: number) => ReactNode
}

/** Records that one searches and reads page by page. All of them are on the device. */
export function FoundRecords<T>(props: FoundRecordsProps<T>) {
  const { label, noun, found, totalCount, search, isFiltering, onReset, filters, heading, empty, card } =
    props
  const { rows, foundCount, showMore } = found
  const remaining = foundCount - rows.length
  const total = isFiltering && foundCount !== totalCount ? ` (total ${totalCount})` : ''
  const reset = { label: 'Reset Filter', icon: <RefreshIcon />, run: onReset }
  return (
    <section className={styles.group} aria-label={label}>
      <SearchField {...search} />
      {filters}
      <div className={styles.count}>
        <span role="status">
          Menampilkan {rows.length} dari {foundCount} {noun}
          {total}
        </span>
        {isFiltering && (
          <Button size="small" startIcon={reset.icon} onClick={reset.run}>
            {reset.label}
          </Button>
        )}
      </div>
      {heading && <h2 className={styles.heading}>{heading}</h2>}
      {foundCount === 0 ? (
        <ListMessage
          icon={empty.icon}
          title={isFiltering ? empty.noneFound : empty.none}
          action={isFiltering ? reset : undefined}
        />
      ) : (
        <CardList label={label}>{rows.map(card)}</CardList>
      )}
      {remaining > 0 && (
        <Button variant="outlined" startIcon={<ExpandMoreIcon />} className={styles.more} onClick={showMore}>
          Muat Lebih Banyak ({remaining} tersisa)
        </Button>
      )}
      {remaining === 0 && rows.length > PAGE && (
        <p className={styles.hint}>
          Semua {foundCount} {noun} telah ditampilkan
        </p>
      )}
    </section>
  )
}
