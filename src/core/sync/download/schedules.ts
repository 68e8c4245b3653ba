import { matchSynced, type ScheduleModel } from '@/core/database'
import { isJsonMap } from '@/core/json'
import { formatYmd, toWib } from '@/core/time'
import { scheduleServerIdKey } from '../wire'
import { readSchedule } from './duty-plan'
import type { DownloadRun } from './run'
import { ServerRecord } from './server-record'
import { listStep, type Step } from './steps'

/** A duty stays, whatever the school lists, while a record that waits for its upload refers to it. */
export function scheduleStep(run: DownloadRun): Promise<Step | null> {
  const { scheduleCollection, attendanceCollection, patrolCollection, activityLogCollection } =
    run.context.db.database
  return listStep(run, 'schedules', scheduleCollection, readSchedule, {
    reads: [attendanceCollection, patrolCollection, activityLogCollection],
    related: () => scheduleCollection.all(),
    rules: async schedules => {
      const waiting = [
        ...(await attendanceCollection.find(matchSynced(false)).values('scheduleId')),
        ...(await patrolCollection.find(matchSynced(false)).values('scheduleId')),
        ...(await activityLogCollection.find(matchSynced(false)).values('scheduleId')),
      ]
      const referenced = new Set(waiting.map(each => each?.trim()))
      const isWhole = !run.incomplete.has('schedules')
      const window =
        isWhole &&
        readScheduleWindow(run.data.scheduleSyncWindow, run.context.scope.userId, schedules, run.now)
      return {
        keeps: stored => referenced.has(scheduleServerIdKey(stored)),
        ends: stored => !!window && isInWindow(stored, window),
      }
    },
  })
}

/** The days for which the school listed one guard's duties. A duty that is missing from them no longer exists. */
export interface ScheduleWindow {
  readonly from: string
  readonly to: string
  /** Empty when the list is not one person's. */
  readonly userId: string
}

function readScheduleWindow(
  value: unknown,
  userId: string | null,
  schedules: readonly ScheduleModel[],
  now: Date,
): ScheduleWindow | null {
  if (!isJsonMap(value)) return null
  const from = new ServerRecord(value)
  const today = toWib(now)
  return {
    from: from.id('startDate') || formatYmd(today.plusDays(-7)),
    to: from.id('endDate') || formatYmd(today.plusDays(30)),
    userId: userId?.trim() || from.id('userId') || (schedules[0]?.userId.trim() ?? ''),
  }
}

function isInWindow({ date, userId }: ScheduleModel, window: ScheduleWindow): boolean {
  const isTheirs = !window.userId || !userId.trim() || userId.trim() === window.userId
  return isTheirs && date >= window.from && date <= window.to
}
