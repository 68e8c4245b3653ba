import CircularProgress from '@mui/material/CircularProgress'
import styles from './pages.module.css'

export function PageLoading() {
  return (
    <div className={styles.notice} data-loading>
      <CircularProgress aria-label="Memuat halaman" />
    </div>
  )
}
