import { dashboardProvider } from '@/core/dashboard'
import type { Container } from '@/core/state'
import { openPage } from '@/ui/open-page'
import { locationOf, pageStackProvider } from '@/ui/pages'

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

/** Settles when the guard is back from the scan page, and has the home screen read the new scan. */
export async function openPatrolScan(
  container: Container,
  target: PatrolTarget,
  onBeforeNavigate?: () => void,
): Promise<void> {
  onBeforeNavigate?.()
  const stack = container.get(pageStackProvider.notifier)
  const { top: home } = stack
  await openPage(container, locationOf('/scan', { ...target }), 'Scan Pos Patroli')
  if (stack.state.pages.some(page => page === home))
    await container.get(dashboardProvider.notifier).loadDashboard({ silent: true })
}
