import type { DashboardState } from '@/core/dashboard'
import type { Container } from '@/core/state'
import { lightHaptic } from '@/ui/haptic'
import { overlaysProvider } from '@/ui/overlays'
import { GuardSheet } from './GuardSheet'
import { type Checkpoints, PatrolPostList } from './PatrolPostList'

type Posts = Checkpoints & Pick<DashboardState, 'hasLoadFailed'>

export function showPatrolPostsSheet(container: Container, posts: Posts): void {
  lightHaptic(container)
  void container
    .get(overlaysProvider.notifier)
    .sheet(close => <PatrolPostsSheet posts={posts} close={close} />, { label: 'Daftar Pos Patroli Anda' })
}

function PatrolPostsSheet({ posts, close }: { posts: Posts; close: () => void }) {
  return (
    <GuardSheet
      title="Daftar Pos Patroli Anda"
      close={close}
      count={posts.postStatuses.length || posts.patrolPosts.length}
      hasLoadFailed={posts.hasLoadFailed}
      empty="Tidak ada pos patroli aktif untuk shift Anda hari ini."
    >
      <PatrolPostList state={posts} onBeforeNavigate={close} />
    </GuardSheet>
  )
}
