import type { SantriModel } from '@/core/database'
import { normalizeRoleText } from '@/core/session/role-names'
import { readPost, readPostSchedule, readShift, readSpecialTask } from './duty-plan'
import { hasUnseenNotification, readMenu, readNotification, readViolationRule } from './notices'
import { type DownloadRun, writeOwned } from './run'
import { scheduleStep } from './schedules'
import { listStep, type Step } from './steps'
import { readBeasiswa, readPrestasi, readRiwayatJabatan } from './student-history'
import { studentStep } from './students'

export const receivesStudents = (role: string) => normalizeRoleText(role) !== 'kasir'
const receivesDutyData = (role: string) => /^satpam$|admin/.test(normalizeRoleText(role))

export interface Received {
  /** By `serverId`. */
  students: ReadonlyMap<string, SantriModel>
  /** An unread notification has arrived that this device did not have yet. */
  unseenNotification: boolean
}

/**
 * Writes the school's reference data: the students in one transaction, then the rest in another. A guard's scan must
 * not wait for five thousand students.
 */
export async function applyMasterData(run: DownloadRun): Promise<Received> {
  const { database } = run.context.db
  const students = new Map<string, SantriModel>()
  let unseenNotification = false
  const always = () => true
  const whenFilled = (full: boolean, isFilled: boolean) => full || isFilled

  if (receivesStudents(run.context.role)) await writeSteps(run, [studentStep(run, students)])
  await writeSteps(run, [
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
      // Nobody can work without a menu, so an empty list changes nothing.
      replaces: (_full, isFilled) => isFilled,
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
  ])
  return { students, unseenNotification }
}

async function writeSteps(run: DownloadRun, reading: readonly Promise<Step | null>[]): Promise<void> {
  const steps = (await Promise.all(reading)).filter(step => step !== null)
  if (steps.length === 0) return
  const collections = new Set(steps.flatMap(step => step.collections))
  await writeOwned(run.context, [...collections], async () => {
    for (const step of steps) await step.write()
  })
}
