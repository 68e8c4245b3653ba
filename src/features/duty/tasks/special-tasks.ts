import { localDataServiceProvider, type SpecialTaskModel, WatchedRecords } from '@/core/database'
import { isTaskOfDay } from '@/core/duty'
import { currentUserIdProvider } from '@/core/session/scope'
import { notifierProvider } from '@/core/state'
import { formatYmd, toWib, type WibTime } from '@/core/time'
import { mayLeave } from '../events/rules'
import { readTaskStatuses, type SpecialTaskStatus } from '../events/task-status'

export interface AttendedTask {
  readonly task: SpecialTaskModel
  readonly status: SpecialTaskStatus
}

const notAttended: SpecialTaskStatus = { checkInTime: null, checkOutTime: null }

/** All events on this device, the earliest first, with the guard's own attendance. */
export const specialTasksProvider = notifierProvider((watch, container) => {
  const db = watch(localDataServiceProvider)
  const userId = watch(currentUserIdProvider)
  return new WatchedRecords(container, async (): Promise<AttendedTask[]> => {
    if (!userId) return []
    const [tasks, statuses] = await Promise.all([
      db.getAllSpecialTasks(),
      readTaskStatuses(db.database, userId),
    ])
    return tasks.map(task => ({ task, status: statuses.get(task.serverId) ?? notAttended }))
  })
})

/** A task that was finished today stands in two lists, a missed one in none. `done` begins with the latest. */
export function taskLists(tasks: readonly AttendedTask[], nowWib: WibTime = toWib()) {
  const today = formatYmd(nowWib)
  return {
    today: tasks.filter(({ task, status }) => isTaskOfDay(task, nowWib) || mayLeave(task, status, nowWib)),
    coming: tasks.filter(({ task }) => task.date > today),
    done: tasks.filter(({ status }) => status.checkOutTime).reverse(),
  }
}
