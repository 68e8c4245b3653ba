/*
 * Records why and for how long a student is excused, in three lists chosen by the kind in the URL.
 * Staff see all rows and others only those of their own students; recorders add, extend, end early
 * or withdraw them. Whether an excuse is active is worked out anew for each answer. New rows must
 * have valid dates and not overlap a current excuse of the same kind, and haid has further rules.
 */
import { Hono } from 'hono'
import { parseYmdDate } from '@/core/time'
import type { FileRow } from '../data/files'
import type { Student } from '../data/students'
import { Refusal } from '../fields'
import { allow, fieldsOf, hasRole, notFound, type Routes, type SchoolEnv } from '../http'
import { beginOf, endOf, firstDayOf, isOver, lastDayOf } from '../presence'
import type { School } from '../school'
import { attendanceStaff } from '../staff'
import { wibDate } from '../time'
import { inSnakeCase, newestFirst } from '../wire'

const recorders = ['pengurus', 'admin']

/** Why students are excused from activities and prayers. */
export const excuses: Routes = school => {
  const { files, now } = school
  // Returns the stored list itself, not a copy, so the handlers change the records through it. The
  // kind sakit stands for the list named kesehatan. A Map finds only its own three keys, whereas a
  // plain object would also answer to names such as "constructor".
  const rowsOf = (kind: string): FileRow[] => {
    const lists = new Map(Object.entries({ haid: files.haid, sakit: files.kesehatan, tugas: files.tugas }))
    const rows = lists.get(kind)
    if (!rows) throw notFound('Jenis udzur')
    return rows
  }

  return new Hono<SchoolEnv>()
    .get('/absensi/udzur/haid/hak', c => {
      const mayRecord = hasRole(c.get('session'), recorders)
      return c.json({ create: mayRecord, update: mayRecord })
    })

    .get('/absensi/udzur/:kind', c => {
      const { siswaId, search = '', filter } = c.req.query()
      const session = c.get('session')
      const isStaff = hasRole(session, attendanceStaff)
      // The limit to the user's own students comes first, so asking for another siswaId gives an
      // empty list. The state can be filtered only after excuseItem has worked it out; AKTIF keeps
      // the active rows and any other value keeps those that are over.
      const items = rowsOf(c.req.param('kind'))
        .filter(row => isStaff || session.account.students.includes(row.siswa_id))
        .filter(row => !siswaId || row.siswa_id === siswaId)
        .map(row => excuseItem(school, row))
        .filter(item => !filter || item.status_aktif === (filter === 'AKTIF'))
        .filter(({ nama_lengkap, nis }) =>
          `${nama_lengkap} ${nis}`.toLowerCase().includes(search.trim().toLowerCase()),
        )
      return c.json(items.sort(newestFirst(firstDayOf)))
    })

    .post('/absensi/udzur/:kind', allow(...recorders), async c => {
      const kind = c.req.param('kind')
      const rows = rowsOf(kind)
      // The server's own fields follow the spread, so values of the same name in the request can't
      // replace the id, the time of entry or the recorder.
      const row = {
        ...inSnakeCase(await fieldsOf(c)),
        id: `${kind}-${crypto.randomUUID()}`,
        created_at: now().toISOString(),
        petugas_input: c.get('session').account.name,
      } as unknown as FileRow
      const student = school.studentById(String(row.siswa_id))
      if (!student) throw notFound('Santri')
      checkDates(row)
      const earlier = rows.filter(({ siswa_id }) => siswa_id === student.id)
      // An excuse that is already over never blocks a new one, even where the dates overlap.
      if (earlier.some(each => !isOver(school, each) && overlap(each, row)))
        throw new Refusal(409, `${student.name} masih tercatat udzur ${kind}.`)
      if (kind === 'haid') checkHaid(row, student, earlier)
      // Stored only after every check has passed, so a refused request leaves no row behind.
      rows.unshift(row)
      return c.json({ success: true, data: row }, 201)
    })

    .patch('/absensi/udzur/:kind/:id', allow(...recorders), async c => {
      const rows = rowsOf(c.req.param('kind'))
      const index = rows.findIndex(({ id }) => id === c.req.param('id'))
      const row = rows[index]
      if (!row) throw notFound('Catatan udzur')
      const { selesaiDini, batalkan, ...extension } = await fieldsOf(c)
      if (batalkan === true) {
        rows.splice(index, 1)
        return c.body(null, 204)
      }
      if (selesaiDini === true) {
        // Kinds differ in the name of their last day, so the row itself shows which field to set.
        const end = 'tanggal_kembali' in row ? 'tanggal_kembali' : 'tanggal_selesai'
        rows[index] = { ...row, [end]: wibDate(now()), status_aktif: false }
      } else {
        // Drops the status_aktif that an early end leaves behind, so an extended excuse no longer
        // carries it. Fields missing from the request keep their old values, and the dates are
        // checked before the row is replaced.
        const { status_aktif: _, ...extended } = { ...row, ...inSnakeCase(extension) } as FileRow
        checkDates(extended as FileRow)
        rows[index] = extended as FileRow
      }
      return c.json({ success: true })
    })
}

/**
 * Two excuses overlap when each begins before the other ends. One that begins at the very moment
 * the other ends doesn't overlap it, and one without an end runs on indefinitely.
 */
function overlap(one: FileRow, other: FileRow): boolean {
  const startsWithin = (later: FileRow, earlier: FileRow) => {
    const end = endOf(earlier)
    return !end || beginOf(later) < end
  }
  return startsWithin(one, other) && startsWithin(other, one)
}

/**
 * A row whose student is no longer found is still listed, without name, room and class.
 */
function excuseItem(school: School, row: FileRow) {
  const student = school.studentById(row.siswa_id)
  return {
    ...row,
    nama_lengkap: student?.name,
    nis: student?.nis,
    nama_kamar: student?.room,
    nama_asrama: student?.dormitory,
    nama_kelas: student?.className,
    status_aktif: !isOver(school, row),
    // Mistakes can be taken back on the day on which they were entered.
    bisa_dibatalkan:
      Boolean(row.created_at) && wibDate(new Date(String(row.created_at))) === wibDate(school.now()),
  }
}

/**
 * First and last day may be the same, which makes an excuse of one day.
 */
function checkDates(row: FileRow): void {
  const [start, end] = [parseYmdDate(firstDayOf(row)), parseYmdDate(lastDayOf(row))]
  if (!start || !end) throw new Refusal(400, 'Tanggal udzur tidak sah.')
  if (end < start) throw new Refusal(400, 'Tanggal selesai tidak boleh sebelum tanggal mulai.')
}

function checkHaid(row: FileRow, { gender }: Student, earlier: FileRow[]): void {
  if (gender !== 'Perempuan') throw new Refusal(400, 'Udzur haid hanya untuk santri putri.')
  const start = parseYmdDate(firstDayOf(row))
  const isSoon = earlier.some(each => {
    const end = parseYmdDate(lastDayOf(each))
    // A difference of 15 days leaves only 14 clear days: with a last day on the 1st, a start on
    // the 16th counts as soon and one on the 17th doesn't.
    return start && end && end < start && start.daysSince(end) <= 15
  })
  // A short interval is accepted as long as a note explains it.
  if (isSoon && !row.catatan)
    throw new Refusal(400, 'Catatan wajib diisi bila jarak suci kurang dari 15 hari.')
}
