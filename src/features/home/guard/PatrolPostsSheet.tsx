import type { DashboardState } from '@/core/dashboard'
import type { Container } from '@/core/state'
import { lightHaptic } from '@/ui/haptic'
import { postModules } from './duty-modules'
import { showGuardSheet } from './GuardSheet'
import { PatrolPostList } from './PatrolPostList'

export function showPatrolPostsSheet(container: Container, opened: DashboardState): void {
  lightHaptic(container)
  showGuardSheet(container, {
    title: 'Daftar Pos Patroli Anda',
    opened,
    modules: postModules,
    count: ({ postStatuses, patrolPosts }) => postStatuses.length || patrolPosts.length,
    empty: 'Tidak ada pos patroli aktif untuk shift Anda hari ini.',
    list: (state, close) => <PatrolPostList state={state} onBeforeNavigate={close} />,
  })
}
