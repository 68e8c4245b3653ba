import { dashboardProvider } from '@/core/dashboard'
import { profileKpiProvider } from '@/core/kpi'
import { usePart, useWatch } from '@/ui/state'
import { postModules, useDutyArrival } from '../guard/duty-modules'
import { patrolDoneCount, patrolProgressPercent, patrolTotalCount } from './patrol-counts'
import { StatGauge } from './StatGauge'
import styles from './today.module.css'

export function DailyStatistics() {
  const state = useWatch(dashboardProvider)
  const kpiScore = usePart(profileKpiProvider, kpi => kpi.currentKpiScore)
  const isKnown = useDutyArrival(postModules) === 'arrived'
  return (
    <section className={styles.statistics} aria-label="Statistik Harian">
      <h2>Statistik Harian</h2>
      <StatGauge
        color="#105647"
        title="Patroli"
        subtitle={isKnown ? `${patrolDoneCount(state)}/${patrolTotalCount(state)} Selesai` : ''}
        value={patrolProgressPercent(state)}
      />
      <StatGauge color="#B26A00" title="Performa" subtitle="Nilai KPI" value={kpiScore ?? 0} />
    </section>
  )
}
