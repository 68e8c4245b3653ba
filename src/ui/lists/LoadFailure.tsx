import CloudOffIcon from '@mui/icons-material/CloudOffOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import Button from '@mui/material/Button'
import { ListMessage } from './ListMessage'
import styles from './lists.module.css'

interface LoadFailureProps {
  title?: string
  /** The reason as a sentence, as an `ApiException` gives it. */
  message?: string | null
  onRetry: () => void
  accentColor?: string
}

/** A list that could not be loaded says so, and never that there are no records. */
export function LoadFailure(props: LoadFailureProps) {
  const { title = 'Data Belum Dapat Dimuat', message, onRetry, accentColor } = props
  return (
    <ListMessage
      role="alert"
      icon={<CloudOffIcon />}
      title={title}
      message={message || 'Periksa koneksi internet Anda, lalu coba lagi.'}
      action={{ label: 'Coba Lagi', icon: <RefreshIcon />, run: onRetry }}
      accentColor={accentColor}
    />
  )
}

interface RefreshFailureProps {
  message?: string
  onRetry: () => void
}

/** Stands above records that are older than they should be. */
export function RefreshFailure(props: RefreshFailureProps) {
  const { message = 'Data terbaru belum dapat dimuat.', onRetry } = props
  return (
    <div className={styles.stale} role="status">
      <CloudOffIcon fontSize="small" />
      <span>{message}</span>
      <Button size="small" color="inherit" onClick={onRetry}>
        Coba Lagi
      </Button>
    </div>
  )
}
