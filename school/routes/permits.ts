import { Hono } from 'hono'
import { allow, type Fields, type Routes, type SchoolEnv } from '../http'
import type { School } from '../school'
import { attendanceStaff } from '../staff'
import { camelCase, studentColumns } from '../wire'

export const permits: Routes = school =>
  new Hono<SchoolEnv>().get('/exit-permits', allow(...attendanceStaff), c =>
    // The two lists are of different age, and come in different form.
    c.req.query('type') === 'izin_pulang'
      ? c.json(newestFirst(homePermits(school)))
      : c.json({ success: true, data: newestFirst(exitPermits(school)) }),
  )

const exitPermits = ({ records, accounts, studentById }: School): Fields[] =>
  records.exitPermits.all().map(permit => ({
    ...permit,
    ...studentColumns(studentById(String(permit.studentId))),
    petugasInput: accounts.find(({ id }) => id === permit.userId)?.name,
  }))

const homePermits = ({ files, studentById }: School): Fields[] =>
  files.izinPulang.map(row => ({ ...camelCase(row), ...studentColumns(studentById(row.siswa_id)) }))

const newestFirst = (list: Fields[]) =>
  list.sort((one, other) => String(other.exitTime).localeCompare(String(one.exitTime)))
