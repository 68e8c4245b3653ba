import { dashboardProvider } from '@/core/dashboard'
import { LoadFailure } from '@/ui/lists'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { showAllShiftsSheet } from '../guard/AllShiftsSheet'
import { PatrolPostList } from '../guard/PatrolPostList'
import { ShiftScheduleStrip } from '../guard/ShiftScheduleStrip'
import { TodayShiftCard } from '../guard/TodayShiftCard'
import { EmptySection, Section } from './Section'
import styles from './today.module.css'

/** For the header. While nothing is known it only keeps the place. */
export function GuardShifts() {
  const state = useWatch(dashboardProvider)
  return state.isLoading ? <div className={styles.unknown} /> : <TodayShiftCard state={state} />
}

/** A guard's shifts and checkpoints. */
export function GuardToday() {
  const container = useContainer()
  const dashboard = useNotifier(dashboardProvider)
  const state = useWatch(dashboardProvider)
  const hasShift = state.schedules.length > 0 || state.activeSchedule !== null
  const hasPosts = state.postStatuses.length > 0 || state.patrolPosts.length > 0
  if (state.hasLoadFailed && !hasShift && !hasPosts) {
    return (
      <LoadFailure
        message="Jadwal di perangkat ini tidak terbaca."
        onRetry={() => void dashboard.loadDashboard()}
      />
    )
  }
  return (
    <>
      <Section title="Jadwal Shift Satpam" onSeeAll={() => showAllShiftsSheet(container, state)}>
        {hasShift ? (
          <ShiftScheduleStrip state={state} />
        ) : (
          <EmptySection>{state.isLoading ? '' : 'Tidak ada jadwal patroli bulan ini.'}</EmptySection>
        )}
      </Section>
      <Section title="Pos Patroli">
        {hasPosts ? (
          <PatrolPostList state={state} />
        ) : (
          <EmptySection>{state.isLoading ? '' : 'Tidak ada pos patroli aktif.'}</EmptySection>
        )}
      </Section>
    </>
  )
}
