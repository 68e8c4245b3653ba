import type { PatrolModel, PostModel, PostScheduleModel } from '@/core/database'
import { activeDaysOf, type DutyEntry, openDutyEntry } from '@/core/duty'
import { parseClockMinutes, type WibTime } from '@/core/time'
import type { DashboardState } from './state'

type Checkpoints = Pick<
  DashboardState,
  'patrolPosts' | 'postStatuses' | 'postNotes' | 'postTimeRanges' | 'postStartTimes' | 'postEndTimes'
>

/** The note and the times of each checkpoint, each from the first entry that has them. */
export function describePosts(
  entries: readonly DutyEntry[],
): Omit<Checkpoints, 'patrolPosts' | 'postStatuses'> {
  const perPost = (telling: readonly DutyEntry[], tell: (entry: DutyEntry) => string | null) =>
    new Map(telling.toReversed().map(entry => [entry.post.serverId, tell(entry) ?? '']))
  const noted = entries.filter(entry => entry.keterangan)
  const timed = entries.filter(entry => entry.timeRange)
  return {
    postNotes: perPost(noted, entry => entry.keterangan),
    postTimeRanges: perPost(timed, entry => entry.timeRange),
    postStartTimes: perPost(timed, entry => entry.timeStart),
    postEndTimes: perPost(timed, entry => entry.timeEnd),
  }
}

/** Every checkpoint of the school with the person's own scans: for those who have no duty of their own. */
export function listAllCheckpoints(
  posts: readonly PostModel[],
  slots: readonly PostScheduleModel[],
  patrols: readonly PatrolModel[],
  nowWib: WibTime,
): Checkpoints {
  const byId = new Map(posts.map(post => [post.serverId, post]))
  const today = nowWib.weekday % 7
  const entries = slots.flatMap(slot => {
    const days = activeDaysOf(slot)
    const post = byId.get(slot.postId)
    return post && (days.length === 0 || days.includes(today)) ? [openDutyEntry(slot, post)] : []
  })
  const inOrder = entries.toSorted((a, b) => minuteOf(a.timeStart) - minuteOf(b.timeStart))
  const withSlot = new Set(entries.map(entry => entry.post))
  const others = posts.filter(post => !withSlot.has(post)).map(entryWithoutSlot)

  const unmatched = [...patrols]
  const postStatuses = [...inOrder, ...others].map((entry): DutyEntry => {
    const { postScheduleId, post } = entry
    const index = unmatched.findIndex(patrol =>
      postScheduleId && patrol.postScheduleId
        ? patrol.postScheduleId === postScheduleId
        : patrol.postId === post.serverId,
    )
    const [patrol] = index < 0 ? [] : unmatched.splice(index, 1)
    return patrol ? { ...entry, status: 'sudahScan', patrol } : entry
  })
  return { patrolPosts: posts, postStatuses, ...describePosts(entries) }
}

const minuteOf = (clock: string) => parseClockMinutes(clock) ?? 0

function entryWithoutSlot(post: PostModel): DutyEntry {
  return {
    postScheduleId: '',
    post,
    timeStart: '',
    timeEnd: '',
    timeRange: '',
    keterangan: null,
    status: 'belumScan',
    patrol: null,
    lateMinutes: 0,
  }
}
