/*
 * Fills the place of the result list while no student is shown. The idle and searching stages
 * leave it blank; done names the text that found nobody, and failed offers a button that runs the
 * given retry.
 */
import SearchOffIcon from '@mui/icons-material/SearchOff'
import Button from '@mui/material/Button'
import styles from './student-picker.module.css'

interface SearchNoteProps {
  stage: 'idle' | 'searching' | 'done' | 'failed'
  text: string
  onRetry: () => void
}

/** Why there are no students under the field. */
export function SearchNote({ stage, text, onRetry }: SearchNoteProps) {
  // The status element stays in the page even when blank, so that screen readers can announce a
  // note put into it later.
  return (
    <div role="status">
      {stage === 'done' && (
        <div className={styles.note}>
          <SearchOffIcon />
          <p>
            Santri aktif tidak ditemukan untuk "{text}"
            <small>Pencarian ini hanya menampilkan santri dengan status aktif.</small>
          </p>
        </div>
      )}
      {stage === 'failed' && (
        <div className={styles.note}>
          <SearchOffIcon />
          <p>Data santri belum tersedia di perangkat ini.</p>
          <Button size="small" onClick={onRetry}>
            Coba Lagi
          </Button>
        </div>
      )}
    </div>
  )
}
