import styles from './details.module.css'

/** One line of a receipt or a detail sheet: what it is, and its value at the right. */
export function buildDetailRow(label: string, value: string, { bold = false } = {}) {
  return (
    <div className={styles.row}>
      <span className={styles.label}>{label}</span>
      <span className={bold ? styles.boldValue : styles.value}>{value}</span>
    </div>
  )
}
