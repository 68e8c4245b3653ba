import type {
  AttendanceModel,
  LocalDataService,
  PatrolModel,
  PostModel,
  PostScheduleModel,
  ScheduleModel,
} from '@/core/database'
import {
  buildTodayDutyList,
  computeShiftWindow,
  mergePatrolSop,
  PATROL_EARLY,
  planGuardDay,
} from '@/core/duty'
import type { WibTime } from '@/core/time'
import type { Platform } from '@/platform'
import { describePosts } from './checkpoints'

interface Surroundings {
  readonly db: LocalDataService
  readonly platform: Pick<Platform, 'preferences' | 'tabs'>
  readonly userId: string
  readonly nowWib: WibTime
}

/** The duty that a guard is on now, or that comes next, with its patrols and the check-in. */
export async function findGuardDuty(
  around: Surroundings,
  /** Of yesterday and later. */
  schedules: readonly ScheduleModel[],
  posts: readonly PostModel[],
  allSlots: readonly PostScheduleModel[],
  patrolsOfToday: readonly PatrolModel[],
) {
  const { db, platform, userId, nowWib } = around
  const { schedule, nowMinute } = await planGuardDay(db, userId, schedules, nowWib)
  const shiftAttendance = await findCheckIn(db, userId, schedule)
  if (!schedule) {
    const nothing = { patrolPosts: [], postStatuses: [], ...describePosts([]) }
    return { activeSchedule: null, shiftAttendance, patrols: patrolsOfToday, ...nothing }
  }

  // The first round may be scanned shortly before the shift, and so on the day before.
  const firstScan = computeShiftWindow(schedule)?.start.plusMinutes(-PATROL_EARLY)
  const patrols =
    firstScan && firstScan < nowWib.startOfDay()
      ? await db.getPatrolsSince(userId, firstScan)
      : patrolsOfToday
  const slots = await mergePatrolSop(platform, schedule, allSlots, nowWib)
  const postStatuses = buildTodayDutyList({ userId, schedule, nowMinute, slots, posts, patrols })
  return {
    activeSchedule: schedule,
    shiftAttendance,
    patrols,
    patrolPosts: [...new Set(postStatuses.map(entry => entry.post))],
    postStatuses,
    ...describePosts(postStatuses),
  }
}

/** The check-in for this duty. Without a duty, today's check-in that names none. */
async function findCheckIn(
  db: LocalDataService,
  userId: string,
  schedule: ScheduleModel | null,
): Promise<AttendanceModel | null> {
  if (schedule?.serverId) return db.findShiftAttendance(schedule.serverId, userId)
  const ofToday = await db.getTodayAttendances()
  return ofToday.find(each => each.userId === userId && !each.scheduleId) ?? null
}
