import { dashboardProvider } from '@/core/dashboard'
import { useArrival } from '@/ui/lists'
import { usePart } from '@/ui/state'

/** What the synchronisation brings for a guard's day. */
export const shiftModules = ['schedules']
export const postModules = ['schedules', 'posts', 'postSchedules']
export const checkInModules = ['schedules', 'recentAttendances']

/** Until it has arrived here, nobody can say that there is no shift today, or that the guard has not checked in. */
export function useDutyArrival(modules: readonly string[]): ReturnType<typeof useArrival> {
  const arrival = useArrival(modules)
  const isLoading = usePart(dashboardProvider, state => state.isLoading)
  const hasLoadFailed = usePart(dashboardProvider, state => state.hasLoadFailed)
  if (arrival !== 'arrived') return arrival
  if (isLoading) return 'coming'
  return hasLoadFailed ? 'failed' : 'arrived'
}
