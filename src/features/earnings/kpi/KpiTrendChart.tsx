import { roundHalfAway } from '@/core/numbers'
import { tintOf } from '@/ui/pieces'
import shared from '../earnings.module.css'
import { formatKpiPeriodShort } from '../period'
import { kpiScoreColor } from './grades'
import { barHeight } from './history'
import styles from './kpi.module.css'
import type { KpiHistoryItem } from './kpi-saya'

/** The latest six months, the newest at the right. */
export function KpiTrendChart({ history }: { history: readonly KpiHistoryItem[] }) {
  const recent = history.slice(0, 6)
  const best = Math.max(0, ...recent.map(({ finalScore }) => finalScore))
  return (
    <section className={shared.card}>
      <h2 className={shared.caption}>TREN KPI 6 BULAN TERAKHIR</h2>
      <ol className={styles.chart} aria-label="Tren KPI">
        {recent.map(({ finalScore, periodMonth }, index) => (
          <li key={index} style={tintOf(kpiScoreColor(finalScore))}>
            <b>{roundHalfAway(finalScore)}</b>
            <i style={{ height: barHeight(finalScore, best) }} />
            <span className={styles.month}>{formatKpiPeriodShort(periodMonth)}</span>
          </li>
        ))}
      </ol>
    </section>
  )
}
