import type { AttendanceModel, ScheduleModel, SpecialTaskModel } from '@/core/database'
import { computeTaskWindow, isLongOver, isTaskOfDay, type TaskHours, type TaskWindow } from '@/core/duty'
import { formatYmd, type WibTime } from '@/core/time'
import type { SpecialTaskStatus } from './task-status'

/** An event opens, and may be left, so many minutes before its time. */
export const EVENT_EARLY = 30
/** A shift that was begun holds its guard's codes so long after its end, and an open one so long before its start. */
const SHIFT_AFTER = 2 * 60
const SHIFT_BEFORE = 30

/** What the choice between a shift and an event depends on. */
export interface EventDay {
  readonly nowWib: WibTime
  /** The guard's duties of today and last night, no days off. */
  readonly schedules: readonly ScheduleModel[]
  /** By the schedule's `serverId`. */
  readonly attendances: ReadonlyMap<string, AttendanceModel>
  readonly tasks: readonly SpecialTaskModel[]
  /** By the task's `serverId`. */
  readonly statuses: ReadonlyMap<string, SpecialTaskStatus>
}

export function tasksOpenNow({ nowWib, tasks }: Pick<EventDay, 'nowWib' | 'tasks'>): SpecialTaskModel[] {
  return tasks
    .flatMap(task => {
      const window = computeTaskWindow(task)
      const isOpen = window && window.start.plusMinutes(-EVENT_EARLY) <= nowWib && nowWib <= window.end
      return isOpen ? [{ task, start: window.start.valueOf() }] : []
    })
    .sort((a, b) => a.start - b.start)
    .map(({ task }) => task)
}

/** Free for the event, free once the own shift is over, or not at all. */
export type EventEligibility = 'wajib' | 'sukarela' | 'tidak'

export function classifyEventEligibility(
  task: TaskHours,
  schedules: readonly ScheduleModel[],
): EventEligibility {
  const event = computeTaskWindow(task)
  if (!event) return 'tidak'
  const overlapping = schedules
    .map(computeTaskWindow)
    .filter(shift => shift !== null && shift.start < event.end && shift.end > event.start) as TaskWindow[]
  if (overlapping.length === 0) return 'wajib'
  return overlapping.every(shift => shift.start < event.start && shift.end < event.end) ? 'sukarela' : 'tidak'
}

/** The event that the code for the start means; none when it means a shift. */
export function findTaskToCheckIn(day: EventDay): SpecialTaskModel | null {
  const open = tasksOpenNow(day).filter(task => !day.schedules.some(shift => holdsGuard(shift, task, day)))
  return (
    open.find(task => {
      const status = day.statuses.get(task.serverId)
      if (status?.checkOutTime) return false
      return status?.checkInTime || classifyEventEligibility(task, day.schedules) !== 'tidak'
    }) ?? null
  )
}

function holdsGuard(
  shift: ScheduleModel,
  task: SpecialTaskModel,
  { nowWib, attendances }: EventDay,
): boolean {
  const window = computeTaskWindow(shift)
  const attendance = attendances.get(shift.serverId)
  if (!window || attendance?.checkOutTime || nowWib < window.start.plusMinutes(-SHIFT_BEFORE)) return false
  const event = computeTaskWindow(task)
  const mayRunOver = attendance?.checkInTime && !(event && window.end <= event.start)
  return nowWib <= (mayRunOver ? window.end.plusMinutes(SHIFT_AFTER) : window.end)
}

/** Who forgot to leave an event of the night can make up for it until the day is over, or would lose its pay. */
export function mayLeave(
  task: SpecialTaskModel,
  status: SpecialTaskStatus | undefined,
  nowWib: WibTime,
): boolean {
  if (!status?.checkInTime || status.checkOutTime) return false
  const end = computeTaskWindow(task)?.end
  return isTaskOfDay(task, nowWib) || (!!end && formatYmd(end) === formatYmd(nowWib))
}

/** An event whose check-in this device does not know: the guard may have begun it on another one. */
export function mayBeAtEventElsewhere({ nowWib, tasks, schedules, statuses }: EventDay): boolean {
  return tasks.some(task => {
    const window = computeTaskWindow(task)
    const isOn = window && window.start.plusMinutes(-EVENT_EARLY) <= nowWib && !isLongOver(task, nowWib)
    const isUnknown = !statuses.get(task.serverId)?.checkInTime
    return isOn && isUnknown && classifyEventEligibility(task, schedules) !== 'tidak'
  })
}

/** The event that the code for the end means; none when it means a shift. */
export function findTaskToCheckOut({ nowWib, ...day }: EventDay): SpecialTaskModel | null {
  const isOnLaterShift = (event: TaskWindow) =>
    day.schedules.some(shift => {
      const attendance = day.attendances.get(shift.serverId)
      const window = computeTaskWindow(shift)
      return attendance?.checkInTime && !attendance.checkOutTime && window && window.start >= event.end
    })
  return (
    day.tasks.find(task => {
      if (!mayLeave(task, day.statuses.get(task.serverId), nowWib)) return false
      const event = computeTaskWindow(task)
      return !event || !isOnLaterShift(event)
    }) ?? null
  )
}

/** An event for which a guard may stay whose shift has just ended. */
export function findVoluntaryEventTask(day: EventDay): SpecialTaskModel | null {
  const isOffered = (task: SpecialTaskModel) =>
    !day.statuses.get(task.serverId)?.checkInTime &&
    classifyEventEligibility(task, day.schedules) === 'sukarela'
  return tasksOpenNow(day).find(isOffered) ?? null
}
