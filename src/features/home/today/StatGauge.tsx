import { tintOf } from '@/ui/pieces'
import styles from './today.module.css'

interface StatGaugeProps {
  color: string
  title: string
  subtitle: string
  /** Percent. */
  value: number
}

export function StatGauge({ color, title, subtitle, value }: StatGaugeProps) {
  const shown = Math.min(Math.max(value, 0), 100)
  return (
    <div className={styles.gauge} style={tintOf(color)}>
      <span className={styles.ring}>
        <svg viewBox="0 0 36 36" aria-hidden>
          <circle cx="18" cy="18" r="15.5" />
          {shown > 0 && <circle cx="18" cy="18" r="15.5" pathLength="100" strokeDasharray={`${shown} 100`} />}
        </svg>
        <b>{Math.trunc(shown)}%</b>
      </span>
      <span className={styles.gaugeText}>
        <b>{title}</b>
        {subtitle && <span>{subtitle}</span>}
      </span>
    </div>
  )
}
