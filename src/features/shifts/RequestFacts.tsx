import { formatSwapTimestamp } from './records'
import styles from './shifts.module.css'

/** Why somebody asked, and when. */
export function RequestFacts({
  reason,
  sent,
  createdAt,
}: {
  reason: string
  sent: string
  createdAt: string
}) {
  return (
    <div className={styles.facts}>
      <em>Alasan: "{reason}"</em>
      <small>
        {sent} {formatSwapTimestamp(createdAt)}
      </small>
    </div>
  )
}
