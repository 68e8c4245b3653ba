import PhoneIcon from '@mui/icons-material/PhonelinkSetupOutlined'
import { Bar } from '@/ui/pieces'
import { formatUsageDuration } from '../rules'
import styles from './guard.module.css'

interface ScreenTimeCardProps {
  activeSeconds: number
  limitSeconds: number
  /** The shift in which the use is counted is not over. */
  isRunning: boolean
}

/** How long a guard has used the phone on duty. */
export function ScreenTimeCard({ activeSeconds, limitSeconds, isRunning }: ScreenTimeCardProps) {
  const isExceeded = activeSeconds >= limitSeconds
  return (
    <section className={styles.card} data-exceeded={isExceeded || undefined}>
      <h2 className={styles.screenTimeTitle}>
        <PhoneIcon />
        SCREEN TIME MONITORING
        <span className={styles.state}>{isExceeded ? 'MELEBIHI BATAS' : 'NORMAL'}</span>
      </h2>
      <p className={styles.usage}>
        waktu anda menggunakan HP saat ini adalah <strong>{formatUsageDuration(activeSeconds)}</strong>
      </p>
      <Bar share={activeSeconds / limitSeconds} />
      <p className={styles.limit}>
        <span>Batas Maksimal: {formatUsageDuration(limitSeconds)}</span>
        <span>{isRunning ? 'Shift Aktif' : 'Shift Selesai'}</span>
      </p>
    </section>
  )
}
