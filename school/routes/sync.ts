import { Hono } from 'hono'
import { readInstant } from '@/core/time'
import { menusFor } from '../data/menus'
import { violationRules } from '../data/rules'
import { type Fields, isFields, Refusal } from '../fields'
import { allow, fieldsOf, hasRole, type Routes, type SchoolEnv } from '../http'
import { record } from '../news'
import { type TableName, tableNames } from '../records'
import type { School } from '../school'
import type { Session } from '../sessions'
import { day, shiftDate, wibDate } from '../time'
import { attendanceItem, notificationItem, profileItems, studentItem } from '../wire'

export const sync: Routes = school =>
  new Hono<SchoolEnv>()
    .get('/sync/download', c => {
      const since = readInstant(c.req.query('since') ?? new Date(0))
      if (!since) throw new Refusal(422, ['since bukan waktu yang sah.'])
      const syncedAt = school.now().toISOString()
      const data: Fields = changesFor(school, c.get('session'), since)
      const partialWarnings = school.withheld.filter(module => module in data)
      for (const module of partialWarnings) data[module] = []
      return c.json({
        success: true,
        data,
        syncedAt,
        ...(partialWarnings.length > 0 && { partialWarnings }),
      })
    })

    // Whoever is signed in may deliver what others left on the device.
    .post('/sync/upload', async c => {
      const body = await fieldsOf(c)
      const results = Object.fromEntries(
        tableNames
          .filter(name => name in body && name !== 'screenTimeLogs')
          .map(name => [name, take(school, name, body[name])]),
      )
      return c.json({ success: true, results })
    })

    .post('/screen-time', allow('satpam', 'admin'), async c => {
      const { screenTimeLogs } = await fieldsOf(c)
      const userId = c.get('session').account.id
      return c.json({ success: true, results: take(school, 'screenTimeLogs', screenTimeLogs, { userId }) })
    })

function take(school: School, table: TableName, items: unknown, more: Fields = {}) {
  if (!Array.isArray(items)) throw new Refusal(422, [`${table} bukan daftar.`])
  const accepted = items.filter(item => isFields(item) && record(school, table, { ...item, ...more }))
  return { successIds: accepted.map(item => item.id), failed: items.length - accepted.length }
}

/** What this person's device has to know: lists that it replaces whole, and what changed since the last time. */
function changesFor(school: School, session: Session, since: Date) {
  const { account, role } = session
  const { records, duty, attendance, now } = school
  const today = wibDate(now())
  const weekAgo = shiftDate(today, -7)
  const family = role === 'santri' || role === 'wali_santri'
  const guards = hasRole(session, ['satpam', 'admin'])

  const sees = (studentId: unknown) => !family || account.students.includes(String(studentId))
  const own = (item: { userId?: unknown }) => role !== 'satpam' || item.userId === account.id
  const recent = new Date(now().getTime() - 2 * day)

  return {
    ...(role !== 'kasir' && {
      students: [...school.students, ...school.formerStudents]
        .filter(({ id, changedAt }) => changedAt >= since && sees(id))
        .map(studentItem),
      absensiHistory: attendance
        .rows(row => row.changedAt >= since && row.time >= recent && sees(row.student.id))
        .map(attendanceItem),
      ...profileItems(school.files, sees),
    }),
    ...(guards && {
      ...duty,
      schedules: duty.schedules.filter(item => own(item) && item.date >= weekAgo),
      scheduleSyncWindow: { startDate: weekAgo, endDate: shiftDate(today, 30), userId: account.id },
      recentAttendances: records.attendances.changedSince(since).filter(own),
      recentPatrols: records.patrols.changedSince(since).filter(own),
    }),
    ...(!family &&
      role !== 'kasir' && {
        exitPermits: records.exitPermits.changedSince(since).map(item => {
          const student = school.studentById(String(item.studentId))
          return { ...item, studentKamar: student?.room, studentNoInduk: student?.nis }
        }),
        guests: records.guests.changedSince(since),
      }),
    violationRules,
    mobileMenuConfig: menusFor(role),
    notifications: school.notifications
      .filter(({ userId, changedAt }) => userId === account.id && changedAt >= since)
      .map(notificationItem),
    screenTimeSettings: { enabled: true, maxMinutes: 90, warningPercent: 80 },
  }
}
