/*
 * Tells how far a paged list has come and offers the next page. Loading, more to load and complete
 * exclude each other and are tested in that order, while the count stands below whichever applies.
 * It keeps no state: `ListEnd` hands its props through and watches the same values to load by
 * scrolling.
 */
import ExpandMoreIcon from '@mui/icons-material/ExpandMore'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { tintOf } from '../pieces'
import styles from './lists.module.css'

interface PagingFooterProps {
  shownCount: number
  /** 0 when it is not known. */
  totalCount: number
  /**
   * Looked at only while nothing loads: with `isLoadingMore` true, the loading text wins even if
   * this is false.
   */
  hasMore: boolean
  isLoadingMore: boolean
  /** The last attempt to load more failed. */
  hasFailed?: boolean
  /**
   * Also the way to try again: after a failure `ListEnd` stops loading by itself, but the button
   * stays while `hasMore` holds.
   */
  onLoadMore: () => void
  accentColor?: string
}

export function PagingFooter(props: PagingFooterProps) {
  const { shownCount, totalCount, hasMore, isLoadingMore, hasFailed, onLoadMore, accentColor } = props
  // Without records there is no footer, even while a page loads.
  if (shownCount === 0) return null
  return (
    <div className={styles.paging} style={tintOf(accentColor)}>
      {hasFailed && <span role="alert">Data selanjutnya belum dapat dimuat.</span>}
      {isLoadingMore ? (
        <span className={styles.pagingStatus} role="status">
          <CircularProgress size={14} thickness={6} color="inherit" aria-hidden />
          Memuat data selanjutnya...
        </span>
      ) : hasMore ? (
        <Button
          variant="outlined"
          className={styles.more}
          startIcon={<ExpandMoreIcon />}
          onClick={onLoadMore}
        >
          Muat Lebih Banyak
        </Button>
      ) : (
        <span className={styles.complete}>✓ Semua data telah ditampilkan</span>
      )}
      <span>
        {totalCount < 1
          ? `${shownCount} data ditampilkan`
          : `Menampilkan ${shownCount} dari ${totalCount} data`}
      </span>
    </div>
  )
}
