import { dashboardProvider } from '@/core/dashboard'
import { formatYmd } from '@/core/time'
import { SyncedContent } from '@/ui/lists'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { showAllShiftsSheet } from '../guard/AllShiftsSheet'
import { postModules, shiftModules, useDutyArrival } from '../guard/duty-modules'
import { PatrolPostList } from '../guard/PatrolPostList'
import { ShiftScheduleStrip } from '../guard/ShiftScheduleStrip'
import { shiftsOfToday } from '../guard/shifts'
import { TodayShiftCard } from '../guard/TodayShiftCard'
import { EmptySection, Section } from '../Section'
import styles from './today.module.css'

/** For the header. It keeps its place while the duty is still loading. */
export function GuardShifts() {
  const state = useWatch(dashboardProvider)
  const arrival = useDutyArrival(shiftModules)
  const isShown = arrival === 'arrived' || shiftsOfToday(state, formatYmd()).length > 0
  if (isShown) return <TodayShiftCard state={state} />
  return arrival === 'coming' && <div className={styles.unknown} />
}

/** A guard's shifts and checkpoints. */
export function GuardToday() {
  const container = useContainer()
  const dashboard = useNotifier(dashboardProvider)
  const state = useWatch(dashboardProvider)
  const reading = {
    isLoading: state.isLoading,
    failure: state.hasLoadFailed && 'Jadwal di perangkat ini tidak dapat dibuka.',
    onRetry: () => void dashboard.loadDashboard(),
    rows: 1,
  }
  return (
    <>
      <Section title="Jadwal Shift Satpam" onSeeAll={() => showAllShiftsSheet(container, state)}>
        <SyncedContent
          {...reading}
          modules={shiftModules}
          count={state.schedules.length || Number(state.activeSchedule !== null)}
          empty={<EmptySection>Tidak ada jadwal patroli bulan ini.</EmptySection>}
        >
          <ShiftScheduleStrip state={state} />
        </SyncedContent>
      </Section>
      <Section title="Pos Patroli">
        <SyncedContent
          {...reading}
          modules={postModules}
          count={state.postStatuses.length || state.patrolPosts.length}
          empty={<EmptySection>Tidak ada pos patroli aktif.</EmptySection>}
        >
          <PatrolPostList state={state} />
        </SyncedContent>
      </Section>
    </>
  )
}
