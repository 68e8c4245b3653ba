export {
  buildGuardDayPlan,
  type GuardDayPlan,
  isLongBefore,
  isOpenAttendanceCurrent,
  mayBeOnDuty,
} from './day-plan'
export {
  activeDaysOf,
  buildTodayDutyList,
  type DutyEntry,
  isSlotOfDuty,
  openDutyEntry,
  PATROL_EARLY,
  PATROL_GRACE,
  type PatrolSessionStatus,
} from './duty-list'
export { computeTaskWindow, isLongOver, isTaskOfDay, type TaskHours, type TaskWindow } from './events'
export { planGuardDay } from './guard-day'
export { mergePatrolSop, postScheduleFromMap, postScheduleToJson } from './patrol-plan'
export {
  computePatrolWindow,
  computeShiftWindow,
  isSlotOfShift,
  minutesSinceScheduleDate,
  type PatrolWindow,
  type ShiftWindow,
  scheduleDayIndex,
} from './windows'
