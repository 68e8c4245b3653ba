import CircularProgress from '@mui/material/CircularProgress'
import styles from './terminal.module.css'

export const Waiting = () => (
  <div className={styles.waiting} role="status">
    <CircularProgress aria-label="Memuat data" />
  </div>
)
