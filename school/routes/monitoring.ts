/*
 * Serves violations, achievements and the photos that belong to them. Violations are first joined
 * with student, rule and reporter, then filtered, because the filters read joined fields, and only
 * then counted and cut into pages. The two lists are for attendance staff; evidence instead
 * depends on which students the session's account is linked to.
 */
import { Hono } from 'hono'
import { violationRules } from '../data/rules'
import { type Fields, Refusal } from '../fields'
import { allow, type Routes, type SchoolEnv } from '../http'
import type { School } from '../school'
import { attendanceStaff } from '../staff'
import { wibDate } from '../time'
import { camelCase, studentColumns } from '../wire'

/** Records that staff see of all students, and families of their own children. */
export const monitoring: Routes = school =>
  new Hono<SchoolEnv>()
    .get('/violations', allow(...attendanceStaff), c => {
      const query = c.req.query()
      const rows = violations(school).filter(row => matches(row, query))
      // The stats cover every filtered row, not just the page sent.
      const done = rows.filter(row => row.sanctionStatus === 'sudah').length
      // A missing, zero or unreadable limit falls back to 20, and page to 1. Page 2 with limit 20
      // takes rows 20 to 39, counted from 0.
      const limit = Number(query.limit) || 20
      const page = Number(query.page) || 1
      return c.json({
        success: true,
        data: rows.slice((page - 1) * limit, page * limit),
        ...(page === 1 && {
          stats: {
            total: rows.length,
            totalPoin: rows.reduce((total, row) => total + Number(row.points), 0),
            belum: rows.length - done,
            sudah: done,
          },
        }),
        ...(rows.length > limit && {
          pagination: { page, limit, total: rows.length, totalPages: Math.ceil(rows.length / limit) },
        }),
      })
    })

    .get('/achievements', allow(...attendanceStaff), c =>
      c.json(
        school.files.prestasi.map(row => {
          const student = school.studentById(row.siswa_id)
          return {
            ...camelCase(row),
            ...studentColumns(student),
            siswaName: student?.name,
            nis: student?.nis,
          }
        }),
      ),
    )

    .get('/portal-santri/evidence', c => {
      const { type, id } = c.req.query()
      const { records, files } = school
      const violation = type === 'violation' ? records.violations.get(String(id)) : undefined
      const achievement = type === 'prestasi' ? files.prestasi.find(row => row.id === id) : undefined
      // When nothing is found, owner becomes the text "undefined", so an unknown id ends in the
      // same 403 as another family's.
      const owner = String(violation?.studentId ?? achievement?.siswa_id)
      if (!c.get('session').account.students.includes(owner))
        throw new Refusal(403, 'Lampiran ini bukan milik santri Anda.')
      return c.json({ bukti_foto: violation?.buktiFoto ?? achievement?.bukti_foto ?? null })
    })

/**
 * An unknown rule or reporter leaves its field undefined, and the violation stays in the list.
 */
const violations = ({ records, accounts, studentById }: School): Fields[] =>
  records.violations.all().map(violation => ({
    ...violation,
    ...studentColumns(studentById(String(violation.studentId))),
    category: violationRules.find(({ id }) => id === violation.ruleId)?.categoryId,
    reporterName: accounts.find(({ id }) => id === violation.userId)?.name,
  }))

/**
 * An empty search matches every row, since each text includes ''. Dates are compared as YYYY-MM-DD
 * text, and both from and to belong to the range.
 */
function matches(row: Fields, { search = '', kategori, status, from, to }: Record<string, string>): boolean {
  const date = wibDate(new Date(String(row.timestamp)))
  return (
    [row.studentName, row.studentNoInduk, row.ruleName].some(text =>
      String(text).toLowerCase().includes(search.toLowerCase()),
    ) &&
    (!kategori || row.category === kategori) &&
    (!status || row.sanctionStatus === status) &&
    (!from || date >= from) &&
    (!to || date <= to)
  )
}
