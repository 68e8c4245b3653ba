import { dashboardProvider } from '@/core/dashboard'
import { useWatch } from '@/ui/state'
import { patrolDoneCount, patrolProgressPercent, patrolTotalCount } from './patrol-counts'
import { StatGauge } from './StatGauge'
import styles from './today.module.css'

export function DailyStatistics({ kpiScore }: { kpiScore: number | null }) {
  const state = useWatch(dashboardProvider)
  return (
    <section className={styles.statistics} aria-label="Statistik Harian">
      <h2>Statistik Harian</h2>
      <StatGauge
        color="#105647"
        title="Patroli"
        subtitle={`${patrolDoneCount(state)}/${patrolTotalCount(state)} Selesai`}
        value={patrolProgressPercent(state)}
      />
      <StatGauge color="#B26A00" title="Performa" subtitle="Nilai KPI" value={kpiScore ?? 0} />
    </section>
  )
}
