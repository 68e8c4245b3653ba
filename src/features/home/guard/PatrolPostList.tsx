import type { DashboardState } from '@/core/dashboard'
import type { PatrolModel, PostModel } from '@/core/database'
import type { DutyEntry } from '@/core/duty'
import { PostCard } from './PostCard'
import styles from './posts.module.css'

type Checkpoints = Pick<
  DashboardState,
  'postStatuses' | 'patrolPosts' | 'patrols' | 'postNotes' | 'postTimeRanges'
>

interface PatrolPostListProps {
  state: Checkpoints
  onBeforeNavigate?: () => void
}

/** The rounds of the shift, or the checkpoints alone where none are planned. */
export function PatrolPostList({ state, onBeforeNavigate }: PatrolPostListProps) {
  const { postStatuses, patrolPosts, patrols, postNotes, postTimeRanges } = state
  return (
    <ul className={styles.list}>
      {postStatuses.map((entry, position) => {
        const rounds = postStatuses.filter(({ post }) => post.serverId === entry.post.serverId)
        return (
          <PatrolPostCard
            key={entry.postScheduleId || `post-${entry.post.serverId}-${position}`}
            entry={entry}
            ordinal={rounds.indexOf(entry) + 1}
            countForPost={rounds.length}
            onBeforeNavigate={onBeforeNavigate}
          />
        )
      })}
      {postStatuses.length === 0 &&
        patrolPosts.map(post => (
          <PlainPostCard
            key={post.serverId}
            post={post}
            note={postNotes.get(post.serverId)}
            timeRange={postTimeRanges.get(post.serverId)}
            scansOfPost={patrols.filter(({ postId }) => postId === post.serverId)}
            onBeforeNavigate={onBeforeNavigate}
          />
        ))}
    </ul>
  )
}

interface PatrolPostCardProps {
  entry: DutyEntry
  /** Which of the rounds to this checkpoint it is, from 1. */
  ordinal: number
  countForPost: number
  onBeforeNavigate?: () => void
}

function PatrolPostCard({ entry, ordinal, countForPost, onBeforeNavigate }: PatrolPostCardProps) {
  const { post, postScheduleId, timeRange, timeStart, timeEnd, keterangan, patrol } = entry
  return (
    <PostCard
      target={{
        postId: post.serverId,
        postScheduleId,
        postName: post.postName,
        keterangan: keterangan ?? '',
        timeRange,
        timeStart,
        timeEnd,
      }}
      result={resultOf(entry)}
      round={countForPost > 1 ? `P${ordinal}` : undefined}
      scanTime={patrol?.scanTime}
      onBeforeNavigate={onBeforeNavigate}
    />
  )
}

export function resultOf({ status, lateMinutes }: Pick<DutyEntry, 'status' | 'lateMinutes'>) {
  if (status === 'sudahScan') return lateMinutes > 0 ? 'late' : 'done'
  return status === 'terlewat' ? 'missed' : 'open'
}

interface PlainPostCardProps {
  post: PostModel
  note?: string
  timeRange?: string
  /** Newest first. */
  scansOfPost: readonly PatrolModel[]
  onBeforeNavigate?: () => void
}

function PlainPostCard(props: PlainPostCardProps) {
  const { post, note = '', timeRange = '', scansOfPost, onBeforeNavigate } = props
  const [lastScan] = scansOfPost
  return (
    <PostCard
      target={{ postId: post.serverId, postName: post.postName, keterangan: note, timeRange }}
      result={lastScan ? 'done' : 'open'}
      scanTime={lastScan?.scanTime}
      onBeforeNavigate={onBeforeNavigate}
    />
  )
}
