import { dashboardProvider } from '@/core/dashboard'
import { LoadFailure } from '@/ui/lists'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { places } from '../places'
import { EmptySection, Section } from './Section'

/** A guard's shifts and checkpoints. */
export function GuardToday() {
  const container = useContainer()
  const dashboard = useNotifier(dashboardProvider)
  const state = useWatch(dashboardProvider)
  const { ShiftScheduleStrip, PatrolPostList, showAllShiftsSheet } = places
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
      {ShiftScheduleStrip && (
        <Section
          title="Jadwal Shift Satpam"
          onSeeAll={showAllShiftsSheet && (() => showAllShiftsSheet(container, state))}
        >
          {hasShift ? (
            <ShiftScheduleStrip state={state} />
          ) : (
            <EmptySection>{state.isLoading ? '' : 'Tidak ada jadwal patroli bulan ini.'}</EmptySection>
          )}
        </Section>
      )}
      {PatrolPostList && (
        <Section title="Pos Patroli">
          {hasPosts ? (
            <PatrolPostList state={state} />
          ) : (
            <EmptySection>{state.isLoading ? '' : 'Tidak ada pos patroli aktif.'}</EmptySection>
          )}
        </Section>
      )}
    </>
  )
}
