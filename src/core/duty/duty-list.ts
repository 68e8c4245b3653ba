import type { PatrolModel, PostModel, PostScheduleModel, ScheduleModel } from '@/core/database'
import { parseIntTrimmed } from '@/core/numbers'
import { parseDateKey, toWib } from '@/core/time'
import {
  computePatrolWindow,
  computeShiftWindow,
  DAY_MINUTES,
  idsAgree,
  isSlotOfShift,
  type PatrolWindow,
  scheduleDayIndex,
} from './windows'

/** A patrol counts for its slot from this many minutes before it begins. */
export const PATROL_EARLY = 15
/** And until this many minutes after it has ended; then the slot is missed. */
export const PATROL_GRACE = 30

/** Not scanned yet, scanned, or missed. */
export type PatrolSessionStatus = 'belumScan' | 'sudahScan' | 'terlewat'

/** One patrol of the day: a checkpoint, when it is due, and what became of it. */
export interface DutyEntry {
  /** The slot's `serverId`; empty for a checkpoint without a slot today. */
  postScheduleId: string
  post: PostModel
  timeStart: string
  timeEnd: string
  /** Both times for people to read, or empty. */
  timeRange: string
  keterangan: string | null
  status: PatrolSessionStatus
  patrol: PatrolModel | null
  lateMinutes: number
}

/** The weekdays on which a slot is patrolled, 0 for Sunday. */
export function activeDaysOf(slot: PostScheduleModel): number[] {
  return slot.activeDays
    .split(',')
    .map(parseIntTrimmed)
    .filter(day => day !== null)
}

/** Whether this guard patrols the slot in this duty. */
export function isSlotOfDuty(slot: PostScheduleModel, schedule: ScheduleModel, userId: string): boolean {
  const isForGuard = !slot.assignedUserId || slot.assignedUserId === userId
  return (
    isForGuard && isSlotOfShift(slot, schedule) && activeDaysOf(slot).includes(scheduleDayIndex(schedule))
  )
}

/** What a slot says by itself, before anybody has patrolled it. */
export function openDutyEntry(slot: PostScheduleModel, post: PostModel): DutyEntry {
  const timeStart = slot.timeStart.trim()
  const timeEnd = slot.timeEnd.trim()
  return {
    postScheduleId: slot.serverId,
    post,
    timeStart,
    timeEnd,
    timeRange: timeStart && timeEnd ? `${timeStart} – ${timeEnd}` : '',
    keterangan: slot.keterangan?.trim() ?? null,
    status: 'belumScan',
    patrol: null,
    lateMinutes: 0,
  }
}

/** The patrols of a guard's duty in the order in which they are due, each with the scan that fulfils it. */
export function buildTodayDutyList(duty: {
  userId: string
  schedule: ScheduleModel
  /** Counted from midnight of the schedule's date. */
  nowMinute: number
  slots: readonly PostScheduleModel[]
  posts: readonly PostModel[]
  patrols: readonly PatrolModel[]
}): DutyEntry[] {
  const { schedule, slots } = duty
  const shift = computeShiftWindow(schedule)
  const date = parseDateKey(schedule.date)
  if (!shift || !date) return []

  const posts = new Map(duty.posts.map(post => [post.serverId, post]))
  const due = slots
    .flatMap(slot => {
      const post = posts.get(slot.postId)
      return post && isSlotOfDuty(slot, schedule, duty.userId)
        ? [{ slot, post, window: computePatrolWindow(shift, slot) }]
        : []
    })
    .sort((a, b) => a.window.startMinute - b.window.startMinute)

  const minuteOf = (patrol: PatrolModel) => {
    const scanned = toWib(patrol.scanTime)
    return scanned.daysSince(date) * DAY_MINUTES + scanned.minuteOfDay
  }
  const unmatched = duty.patrols.filter(patrol => idsAgree(patrol.scheduleId, schedule.serverId))
  const take = (window: PatrolWindow, fits: (patrol: PatrolModel) => boolean) => {
    const index = unmatched.findIndex(patrol => {
      const minute = minuteOf(patrol)
      const inTime = minute >= window.startMinute - PATROL_EARLY && minute <= window.endMinute + PATROL_GRACE
      return inTime && fits(patrol)
    })
    return index < 0 ? undefined : unmatched.splice(index, 1)[0]
  }

  // Scans that name their slot are matched first, so that a scan of a deleted slot cannot take their place.
  const knownSlots = new Set<string | null>(slots.map(slot => slot.serverId))
  const bySlot = due.map(({ slot, window }) =>
    take(window, patrol => patrol.postScheduleId === slot.serverId),
  )
  return due.map(({ slot, post, window }, index) => {
    const patrol =
      bySlot[index] ??
      take(window, each => each.postId === slot.postId && !knownSlots.has(each.postScheduleId))
    const entry = openDutyEntry(slot, post)
    if (patrol) {
      const lateMinutes = Math.max(0, minuteOf(patrol) - window.endMinute)
      return { ...entry, status: 'sudahScan', patrol, lateMinutes }
    }
    const isMissed = window.endMinute > 0 && window.endMinute + PATROL_GRACE < duty.nowMinute
    return isMissed ? { ...entry, status: 'terlewat' } : entry
  })
}
