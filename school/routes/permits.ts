/*
 * Lists two kinds of leave and notes when a student is back from an exit permit. Exit permits come
 * from the records and home leaves from the files; both get the student's columns added, so the
 * lists can be shown alike.
 */
import { Hono } from 'hono'
import type { Fields } from '../fields'
import { allow, notFound, type Routes, type SchoolEnv } from '../http'
import { record } from '../news'
import type { School } from '../school'
import { attendanceStaff } from '../staff'
import { camelCase, newestFirst, studentColumns } from '../wire'

export const permits: Routes = school =>
  new Hono<SchoolEnv>()
    .get('/exit-permits', allow(...attendanceStaff), c =>
      // The app has to read both forms: a plain list, and one inside an object.
      c.req.query('type') === 'izin_pulang'
        ? c.json(homePermits(school))
        : c.json({ success: true, data: exitPermits(school) }),
    )

    .patch('/exit-permits/:id/returned', allow('satpam', 'pengurus', 'admin'), c => {
      const { exitPermits } = school.records
      const permit = exitPermits.get(c.req.param('id'))
      if (!permit) throw notFound('Izin keluar')
      // A repeated request keeps the first return time, though the permit is recorded again.
      const actualReturnTime = permit.actualReturnTime ?? school.now().toISOString()
      record(school, 'exitPermits', { ...permit, actualReturnTime, status: 'kembali' })
      return c.body(null, 204)
    })

/**
 * If the account that entered the permit is unknown, petugasInput is undefined and drops out of
 * the JSON.
 */
const exitPermits = ({ records, accounts, studentById }: School): Fields[] =>
  records.exitPermits.all().map(permit => ({
    ...permit,
    ...studentColumns(studentById(String(permit.studentId))),
    petugasInput: accounts.find(({ id }) => id === permit.userId)?.name,
  }))

/**
 * Sorts a copy: letters.ts derives letter numbers from the order of files.izinPulang, so sorting
 * that list in place would change them.
 */
const homePermits = ({ files, studentById }: School): Fields[] =>
  files.izinPulang
    .toSorted(newestFirst(row => row.exit_time))
    .map(row => ({ ...camelCase(row), ...studentColumns(studentById(row.siswa_id)) }))
