/*
 * Takes in attendance records kept on devices, reports them as a history and as a recap of
 * absences, and stores face enrolments on the student. Synced records pass through one check
 * before they enter the attendance book, and both reports read from that book with the same date
 * filter. Names and ids of activities come from the stored rows, while categories and start times
 * are looked up in the current activity list.
 */
import { Hono } from 'hono'
import type { AttendanceRow } from '../attendance'
import type { Student } from '../data/students'
import { type Fields, isFields, Refusal, textOf } from '../fields'
import { allow, fieldsOf, notFound, type Routes, type SchoolEnv } from '../http'
import type { School } from '../school'
import { attendanceStaff } from '../staff'
import { wibDate } from '../time'
import { historyItem } from '../wire'

const statuses = ['Hadir', 'Terlambat', 'Alpa', 'Izin', 'Sakit']

export const attendance: Routes = school =>
  new Hono<SchoolEnv>()
    // Whoever is signed in may deliver what others left on the device.
    .post('/absensi/sync', async c => {
      const { absensiList } = await fieldsOf(c)
      if (!Array.isArray(absensiList)) throw new Refusal(422, ['absensiList bukan daftar.'])
      // The filter also does the storing, because take puts each accepted record into the book. A
      // bad record is merely missing from successIds and doesn't hold back the others. isFields
      // must come first, since take reads properties of the item.
      const accepted = absensiList.filter(item => isFields(item) && take(school, item))
      return c.json({ success: true, successIds: accepted.map(item => item.localId) })
    })

    .get('/absensi/riwayat', allow(...attendanceStaff), c => {
      const { kegiatanId, untukScan, limit = '1000' } = c.req.query()
      // Filtering comes before the cut to limit, so the limit counts matching rows only.
      const rows = school.attendance.rows(
        row => inRange(c.req.query(), row.time) && (!kegiatanId || row.activityId === kegiatanId),
      )
      // Rows hold only the activity's id, so the category is looked up here; a row whose activity
      // has since been deleted still appears, with a fallback.
      const categories = new Map(school.activities.map(({ id, kategori }) => [id, kategori]))
      return c.json({
        success: true,
        data: rows.slice(0, Number(limit)).map(row => ({
          ...historyItem(row, categories.get(row.activityId) ?? ''),
          // Desks need the ids, because names are not unique.
          ...(untukScan === 'true' && { siswaId: row.student.id, kegiatanId: row.activityId }),
        })),
      })
    })

    .get('/absensi/rekap-mingguan', allow(...attendanceStaff), c => {
      const starts = new Map(school.activities.map(({ id, jamMulai }) => [id, jamMulai]))
      const absences = school.attendance.rows(
        row => row.status === 'Alpa' && inRange(c.req.query(), row.time),
      )
      // Keyed by the student object, so two students with the same name are counted apart.
      const byStudent = new Map<Student, AttendanceRow[]>()
      for (const row of absences) byStudent.set(row.student, [...(byStudent.get(row.student) ?? []), row])
      // With minAlpa=3 a student with two absences drops out and one with three stays. Students
      // without an absence never enter the map.
      const recap = [...byStudent]
        .filter(([, rows]) => rows.length >= Number(c.req.query('minAlpa') ?? 1))
        .map(([student, rows]) => ({
          namaLengkap: student.name,
          nis: student.nis,
          namaAsrama: student.dormitory,
          namaKamar: student.room,
          totalAlpa: rows.length,
          rincianAlpa: rows.map(row => ({
            tanggal: wibDate(row.time),
            namaKegiatan: row.activityName,
            jamMulai: starts.get(row.activityId) ?? '-',
          })),
        }))
      return c.json({ success: true, data: recap })
    })

    .put('/absensi/face-enrollment/:id', allow(...attendanceStaff), async c => {
      const student = school.studentById(c.req.param('id'))
      if (!student) throw notFound('Santri')
      const { faceEmbedding, faceEmbedding192d, faceModelVersion, samplePhotos } = await fieldsOf(c)
      // A device that has measured an older enrolment again sends only its own embedding.
      const embedding = faceEmbedding ?? faceEmbedding192d
      // Number.isFinite doesn't convert its argument, so a numeric string or null in the list is
      // refused too.
      if (!Array.isArray(embedding) || !embedding.every(Number.isFinite))
        throw new Refusal(422, ['faceEmbedding tidak sah.'])
      // Replaces the whole enrolment, with embeddings kept as JSON text. When only
      // faceEmbedding192d is sent, it fills both embedding fields. Without sample photos the count
      // is 1.
      student.face = {
        faceEmbedding: JSON.stringify(embedding),
        faceEmbedding192d: faceEmbedding192d ? JSON.stringify(faceEmbedding192d) : null,
        faceModelVersion: textOf(faceModelVersion),
        faceEnrolledAt: school.now().toISOString(),
        faceSampleCount: isFields(samplePhotos) ? Object.keys(samplePhotos).length : 1,
      }
      student.changedAt = school.now()
      // Photos from an earlier enrolment stay when the request brings none.
      if (isFields(samplePhotos)) student.facePhotos = samplePhotos
      return c.json({ success: true })
    })

/**
 * Compares dates as text by WIB day, with both ends included: a range ending on Sunday still takes
 * a scan made at 23:59 WIB that Sunday.
 */
function inRange({ tanggalMulai = '', tanggalSelesai = '' }: Record<string, string>, time: Date) {
  const date = wibDate(time)
  return date >= tanggalMulai && date <= tanggalSelesai
}

/** False when the record can't be taken; the device keeps it and offers it again. */
function take({ attendance: book, studentById, now }: School, item: Fields): boolean {
  // A desk also takes the card of somebody who has left the school.
  const student = studentById(textOf(item.siswaId))
  const time = new Date(textOf(item.waktuScan))
  const [id, activityId, status] = [item.localId, item.kegiatanId, item.status].map(textOf)
  // An unreadable waktuScan gives an invalid Date rather than an error, which is why the time is
  // tested for NaN. The activity id only has to be present, so a scan for an activity deleted in
  // the meantime is still taken.
  if (!student || !id || !activityId || !status || !statuses.includes(status) || Number.isNaN(time.getTime()))
    return false
  // The device's localId becomes the row's id. Splitting the snapshot at the comma lets both bare
  // base64 and a complete data URL end up with exactly one prefix.
  book.put({
    id,
    student,
    activityId,
    activityName: textOf(item.namaKegiatan),
    time,
    status,
    method: textOf(item.metodeVerifikasi),
    similarity: typeof item.faceSimilarity === 'number' ? item.faceSimilarity : null,
    snapshot:
      textOf(item.faceSnapshot) && `data:image/jpeg;base64,${textOf(item.faceSnapshot).split(',').at(-1)}`,
    changedAt: now(),
  })
  return true
}
