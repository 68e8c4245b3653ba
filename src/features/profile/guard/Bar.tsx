import styles from './guard.module.css'

/** The figures beside it say the same. */
export function Bar({ share }: { share: number }) {
  return (
    <span className={styles.bar} aria-hidden>
      <span style={{ width: `${Math.min(Math.max(share, 0), 1) * 100}%` }} />
    </span>
  )
}
