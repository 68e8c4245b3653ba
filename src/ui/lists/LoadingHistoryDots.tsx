/*
 * Shows three decorative dots, hidden from screen readers, beside a text that the `status` role
 * lets them announce.
 */
import styles from './lists.module.css'

export function LoadingHistoryDots() {
  return (
    <div className={styles.history} role="status">
      <span className={styles.dots} aria-hidden>
        <i />
        <i />
        <i />
      </span>
      Memuat riwayat...
    </div>
  )
}
