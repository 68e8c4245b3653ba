import GppBad from '@mui/icons-material/GppBad'
import styles from './app.module.css'

export function DeviceRefused() {
  return (
    <main className={styles.failure}>
      <div className={styles.failureIcon}>
        <GppBad fontSize="inherit" />
      </div>
      <h1>Perangkat Tidak Aman</h1>
      <p>Aplikasi tidak dapat dijalankan di perangkat ini. Hubungi administrator.</p>
    </main>
  )
}
