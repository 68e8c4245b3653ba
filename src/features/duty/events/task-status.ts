import { equal, type LocalDatabase, present, sortByTimestampDesc } from '@/core/database'

/** A guard's attendance of one event. */
export interface SpecialTaskStatus {
  readonly checkInTime: Date | null
  readonly checkOutTime: Date | null
}

/** By the task's `serverId`; the newest scans count. */
export async function readTaskStatuses(
  { activityLogCollection }: LocalDatabase,
  userId: string,
): Promise<ReadonlyMap<string, SpecialTaskStatus>> {
  const logs = await activityLogCollection
    .find(equal('userId', userId), present('specialTaskId'), sortByTimestampDesc)
    .all()
  const statuses = new Map<string, SpecialTaskStatus>()
  for (const { specialTaskId, activityType, timestamp } of logs) {
    if (!specialTaskId) continue
    const { checkInTime, checkOutTime } = statuses.get(specialTaskId) ?? {}
    statuses.set(specialTaskId, {
      checkInTime: checkInTime ?? (activityType === 'SPECIAL_TASK_IN' ? timestamp : null),
      checkOutTime: checkOutTime ?? (activityType === 'SPECIAL_TASK_OUT' ? timestamp : null),
    })
  }
  return statuses
}
