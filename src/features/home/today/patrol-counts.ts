import type { DashboardState } from '@/core/dashboard'

type Rounds = Pick<DashboardState, 'postStatuses' | 'patrolPosts' | 'patrols'>

export const patrolTotalCount = ({ postStatuses, patrolPosts }: Rounds): number =>
  postStatuses.length || patrolPosts.length

/** Without a duty plan a checkpoint counts once, however often it was scanned. */
export function patrolDoneCount({ postStatuses, patrolPosts, patrols }: Rounds): number {
  if (postStatuses.length > 0) return postStatuses.filter(({ status }) => status === 'sudahScan').length
  const scanned = new Set(patrols.map(patrol => patrol.postId))
  return new Set(patrolPosts.map(post => post.serverId).filter(id => scanned.has(id))).size
}

export function patrolProgressPercent(rounds: Rounds): number {
  const total = patrolTotalCount(rounds)
  return total < 1 ? 0 : Math.floor(Math.min((patrolDoneCount(rounds) / total) * 100, 100))
}
