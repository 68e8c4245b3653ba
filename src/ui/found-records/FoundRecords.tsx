import ExpandMoreIcon from '@mui/icons-material/ExpandMore'
import RefreshIcon from '@mui/icons-material/Refresh'
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { ListMessage } from '../lists'
import { SearchField } from '../search-field'
import styles from './found-records.module.css'
import { type FoundRows, PAGE } from './found-rows'

interface FoundRecordsProps {
  /** Names this part of the screen. */
  label: string
  /** What the records are called in "Menampilkan 15 dari 16 tagihan". */
  noun: string
  found: FoundRows<unknown>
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
  /** The rows that were found, as a list or a table. */
  children: ReactNode
}

/** Records that one searches and reads page by page. All of them are on the device. */
export function FoundRecords(props: FoundRecordsProps) {
  const { label, noun, found, totalCount, search, isFiltering, onReset } = props
  const { filters, heading, empty, children } = props
  const { rows, foundCount, showMore } = found
  const remaining = foundCount - rows.length
  const total = isFiltering && foundCount !== totalCount ? ` (total ${totalCount})` : ''
  const reset = { label: 'Reset Filter', icon: <RefreshIcon />, run: onReset }
  return (
    <section className={styles.found} aria-label={label}>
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
        children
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
