import { tintOf } from '@/ui/pieces'
import styles from './bills.module.css'

export const StatusPill = ({ label, color }: { label: string; color: string }) => (
  <span className={styles.pill} style={tintOf(color)}>
    {label}
  </span>
)
