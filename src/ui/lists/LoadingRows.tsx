import styles from './lists.module.css'

/** The shape of a list whose records are on their way. */
export function LoadingRows({ count = 5 }: { count?: number }) {
  return (
    <div className={styles.loading} role="status" aria-label="Memuat data">
      {Array.from({ length: count }, (_, index) => (
        <div key={index} className={styles.loadingRow} />
      ))}
    </div>
  )
}
