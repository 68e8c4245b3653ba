import LocationIcon from '@mui/icons-material/LocationOnOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import CircularProgress from '@mui/material/CircularProgress'
import { useNotifier, useWatch } from '@/ui/state'
import styles from './scan.module.css'
import { scanAccessProvider } from './scan-access'

/** Whether the device knows where it is; a tap asks it again. */
export function GpsChip() {
  const { gpsRefreshing, gpsStatusText, lastPosition } = useWatch(scanAccessProvider)
  const access = useNotifier(scanAccessProvider)
  return (
    <button
      type="button"
      className={styles.gps}
      data-state={gpsRefreshing ? 'asking' : lastPosition ? 'known' : 'unknown'}
      onClick={() => void access.refreshGpsPosition()}
    >
      {gpsRefreshing ? <CircularProgress size={16} color="inherit" aria-hidden /> : <LocationIcon />}
      {gpsRefreshing ? 'Memperbarui GPS...' : gpsStatusText}
      {!gpsRefreshing && <RefreshIcon />}
    </button>
  )
}
