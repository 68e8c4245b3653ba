import { Hono } from 'hono'
import type { Fields } from '../fields'
import { allow, notFound, type Routes, type SchoolEnv } from '../http'
import type { School } from '../school'
import { attendanceStaff } from '../staff'
import { camelCase, studentColumns } from '../wire'

export const permits: Routes = school =>
  new Hono<SchoolEnv>()
    .get('/exit-permits', allow(...attendanceStaff), c =>
      // The two lists are of different age, and come in different form.
      c.req.query('type') === 'izin_pulang'
        ? c.json(newestFirst(homePermits(school)))
        : c.json({ success: true, data: newestFirst(exitPermits(school)) }),
    )

    .patch('/exit-permits/:id/returned', allow('satpam', 'pengurus', 'admin'), c => {
      const { exitPermits } = school.records
      const permit = exitPermits.get(c.req.param('id'))
      if (!permit) throw notFound('Izin keluar')
      const actualReturnTime = permit.actualReturnTime ?? school.now().toISOString()
      exitPermits.put({ ...permit, actualReturnTime, status: 'kembali' })
      return c.json({ success: true })
    })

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
