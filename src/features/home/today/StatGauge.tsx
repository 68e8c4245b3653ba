import { Ring, tintOf } from '@/ui/pieces'
import styles from './today.module.css'

interface StatGaugeProps {
  color: string
  title: string
  subtitle: string
  /** Percent. */
  value: number
}

export function StatGauge({ color, title, subtitle, value }: StatGaugeProps) {
  return (
    <div className={styles.gauge} style={tintOf(color)}>
      <Ring percent={value}>
        <b>{Math.trunc(Math.min(Math.max(value, 0), 100))}%</b>
      </Ring>
      <span className={styles.gaugeText}>
        <b>{title}</b>
        {subtitle && <span>{subtitle}</span>}
      </span>
    </div>
  )
}
