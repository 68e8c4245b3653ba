import { Hono } from 'hono'
import type { Student } from '../data/students'
import { allow, notFound, type Routes, type SchoolEnv } from '../http'
import { photoOf } from '../photo'
import { isOngoing } from '../presence'
import type { School } from '../school'
import { attendanceStaff } from '../staff'
import { wibClock, wibDate } from '../time'

/** What staff see of a student whose face they have scanned. */
export const studentProfiles: Routes = school =>
  new Hono<SchoolEnv>().get('/profil-santri/:id', allow(...attendanceStaff), c => {
    const student = school.studentById(c.req.param('id'))
    if (!student) throw notFound('Santri')
    return c.json({ success: true, data: profileOf(school, student) })
  })

const profileOf = (school: School, student: Student) => ({
  id: student.id,
  nama: student.name,
  nis: student.nis,
  status: student.status,
  // The app shows no path here, and behind a web server the school does not know its own full address.
  foto: `data:image/png;base64,${Buffer.from(photoOf(student)).toString('base64')}`,
  kamar: student.room,
  kelas: student.className,
  kelasMadin: student.religiousClass,
  alamat: student.address,
  namaAyah: student.parent,
  namaIbu: null,
  wali: [{ nama: student.parent, telepon: null, hubungan: 'Ayah' }],
  statusSaatIni: statusOf(school, student),
  pelanggaran: school.records.violations
    .all()
    .filter(({ studentId }) => studentId === student.id)
    .map(violation => ({
      nama: violation.ruleName,
      poin: violation.points,
      sanksi: violation.sanctionDesc,
      tanggal: wibDate(new Date(String(violation.timestamp))),
      statusSanksi: violation.sanctionStatus,
    })),
  prestasi: school.files.prestasi
    .filter(({ siswa_id }) => siswa_id === student.id)
    .map(row => ({
      nama: row.nama_prestasi,
      jenis: row.jenis_prestasi,
      tingkat: row.tingkat,
      kategoriJuara: row.kategori_juara,
      tanggal: row.tanggal_prestasi,
      penyelenggara: row.penyelenggara,
    })),
})

function statusOf(school: School, { id }: Student) {
  const { records, files } = school
  const out = records.exitPermits.all().find(each => each.studentId === id && !each.actualReturnTime)
  const home = files.izinPulang.find(row => row.siswa_id === id && !row.actual_return_time)
  const current = (rows: typeof files.kesehatan) =>
    rows.find(row => row.siswa_id === id && isOngoing(school, row))
  const sick = current(files.kesehatan)
  const duty = current(files.tugas)
  return {
    izinKeluar: { aktif: Boolean(out), kembaliPada: dayAndTime(out?.estimatedReturnTime) },
    izinPulang: { aktif: Boolean(home), kembaliPada: dayAndTime(home?.estimated_return_time) },
    sakit: { aktif: Boolean(sick), sampai: sick?.tanggal_selesai ?? null },
    sedangHaid: current(files.haid) !== undefined,
    tugas: { aktif: Boolean(duty), nama: duty?.jenis_tugas ?? null },
  }
}

function dayAndTime(value: unknown): string | null {
  const moment = value ? new Date(String(value)) : null
  return moment && `${wibDate(moment)} ${wibClock(moment)}`
}
