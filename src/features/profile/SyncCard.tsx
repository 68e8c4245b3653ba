import SyncIcon from '@mui/icons-material/Sync'
import Button from '@mui/material/Button'
import { dashboardProvider } from '@/core/dashboard'
import { usePart } from '@/ui/state'
import styles from './profile.module.css'
import { formatLastSyncTime } from './rules'

interface SyncCardProps {
  isBusy: boolean
  sync: () => void
  reset: () => void
}

export function SyncCard({ isBusy, sync, reset }: SyncCardProps) {
  const lastSyncAt = usePart(dashboardProvider, state => state.lastSyncAt)
  const rest = lastSyncAt ? `Terakhir sync: ${formatLastSyncTime(lastSyncAt)}` : 'Belum disinkronkan'
  return (
    <section className={styles.sync} data-busy={isBusy || undefined}>
      <SyncIcon className={styles.syncIcon} />
      <div className={styles.syncText}>
        <h2>Status Sinkronisasi</h2>
        <p role="status">{isBusy ? 'Sedang menyinkronkan data...' : rest}</p>
      </div>
      <div className={styles.syncActions}>
        <Button variant="contained" size="small" loading={isBusy} onClick={sync}>
          Sync
        </Button>
        <Button variant="outlined" color="error" size="small" disabled={isBusy} onClick={reset}>
          Reset
        </Button>
      </div>
    </section>
  )
}
