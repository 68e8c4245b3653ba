import { dashboardProvider } from '@/core/dashboard'
import type { Container } from '@/core/state'
import { snackbarsProvider } from '@/ui/overlays'
import { locationOf, pageStackProvider, routeTableProvider } from '@/ui/pages'

/** The checkpoint that the guard has chosen, as the scan page reads it from its address. */
export interface PatrolTarget {
  readonly postId: string
  readonly postScheduleId?: string
  readonly postName: string
  readonly keterangan: string
  readonly timeRange: string
  readonly timeStart?: string
  readonly timeEnd?: string
}

/** Returns when the guard is back, with the new scan on its way to the home screen. */
export async function openPatrolScan(
  container: Container,
  target: PatrolTarget,
  onBeforeNavigate?: () => void,
): Promise<void> {
  onBeforeNavigate?.()
  if (!container.get(routeTableProvider).has('/scan')) {
    container.get(snackbarsProvider.notifier).show('Scan Pos Patroli dalam tahap pengembangan.')
    return
  }
  const stack = container.get(pageStackProvider.notifier)
  const { top: home } = stack
  await stack.push(locationOf('/scan', { ...target }))
  if (stack.state.pages.some(page => page === home))
    await container.get(dashboardProvider.notifier).loadDashboard({ silent: true })
}
