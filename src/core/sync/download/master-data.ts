import type { SantriModel } from '@/core/database'
import { attendanceStep } from './attendance-history'
import { readPost, readPostSchedule, readShift, readSpecialTask } from './duty-plan'
import { hasUnseenNotification, readMenu, readNotification, readViolationRule } from './notices'
import { type DownloadRun, writeOwned } from './run'
import { scheduleStep } from './schedules'
import { listStep } from './steps'
import { readBeasiswa, readPrestasi, readRiwayatJabatan } from './student-history'
import { studentStep } from './students'

export const receivesStudents = (role: string) => role.trim().toLowerCase() !== 'kasir'
const receivesDutyData = (role: string) => /^satpam$|admin/.test(role.trim().toLowerCase())

export interface Received {
  students: boolean
  /** Something that nobody on this device has read, or been told about. */
  unseenNotification: boolean
}

/** Writes the school's reference data: all of it, or nothing. */
export async function applyMasterData(run: DownloadRun): Promise<Received> {
  const { database } = run.context.db
  const students = new Map<string, SantriModel>()
  let unseenNotification = false
  const always = () => true
  const whenFilled = (full: boolean, isFilled: boolean) => full || isFilled

  const steps = [
    receivesStudents(run.context.role) ? studentStep(run, students) : null,
    ...(receivesDutyData(run.context.role)
      ? [
          listStep(run, 'shifts', database.shiftCollection, readShift),
          scheduleStep(run),
          listStep(run, 'posts', database.postCollection, readPost),
          listStep(run, 'postSchedules', database.postScheduleCollection, readPostSchedule),
          listStep(run, 'specialTasks', database.specialTaskCollection, readSpecialTask, {
            replaces: always,
          }),
        ]
      : []),
    listStep(run, 'violationRules', database.violationRuleCollection, readViolationRule, {
      replaces: whenFilled,
    }),
    listStep(run, 'mobileMenuConfig', database.mobileMenuConfigCollection, readMenu, {
      replaces: whenFilled,
    }),
    listStep(run, 'notifications', database.notificationCollection, readNotification, {
      rules: (notifications, stored) => {
        unseenNotification = hasUnseenNotification(notifications, stored)
        return {
          inherit: (notification, old) => {
            notification.isRead ||= old.isRead
          },
        }
      },
    }),
    listStep(run, 'prestasi', database.prestasiCollection, readPrestasi),
    listStep(run, 'riwayatJabatan', database.riwayatJabatanCollection, readRiwayatJabatan),
    listStep(run, 'beasiswa', database.penerimaBeasiswaCollection, readBeasiswa),
    await attendanceStep(run, students),
  ].filter(step => step !== null)

  if (steps.length > 0) {
    const collections = new Set(steps.flatMap(step => step.collections))
    await writeOwned(run.context, [...collections], async () => {
      for (const step of steps) await step.write()
    })
  }
  return { students: students.size > 0, unseenNotification }
}
