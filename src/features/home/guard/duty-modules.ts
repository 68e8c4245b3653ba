import { dashboardProvider } from '@/core/dashboard'
import { useArrival } from '@/ui/lists'
import { usePart } from '@/ui/state'

/** What the synchronisation brings for a guard's day. */
export const shiftModules = ['schedules']
export const postModules = ['schedules', 'posts', 'postSchedules']
export const checkInModules = ['schedules', 'recentAttendances']

/** Before these have arrived, it is not known whether there is a shift today or whether the guard has checked in. */
export function useDutyArrival(modules: readonly string[]): ReturnType<typeof useArrival> {
  const arrival = useArrival(modules)
  const isLoading = usePart(dashboardProvider, state => state.isLoading)
  const hasLoadFailed = usePart(dashboardProvider, state => state.hasLoadFailed)
  if (arrival !== 'arrived') return arrival
  if (isLoading) return 'coming'
  return hasLoadFailed ? 'failed' : 'arrived'
}
