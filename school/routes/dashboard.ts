/*
 * Gives staff the head counts of sick, away and absent students beside the total number of
 * students.
 */
import { Hono } from 'hono'
import { allow, type Routes, type SchoolEnv } from '../http'
import { isAway, isSick } from '../presence'
import { wibDate } from '../time'

export const dashboard: Routes = school =>
  new Hono<SchoolEnv>().get('/dashboard/admin-stats', allow('admin', 'pengurus', 'guru', 'ubudiyah'), c => {
    const today = wibDate(school.now())
    // Holds one row for each missed activity; the set below counts students, so three absences of
    // one student add 1.
    const absent = school.attendance.rows(row => row.status === 'Alpa' && wibDate(row.time) === today)
    return c.json({
      sakit: school.students.filter(student => isSick(school, student)).length,
      izin: school.students.filter(student => isAway(school, student)).length,
      alpha: new Set(absent.map(row => row.student)).size,
      totalSantri: school.students.length,
    })
  })
