import type { AttendanceRow } from './attendance'
import type { FileRow, StudentFiles } from './data/files'
import type { Notification } from './data/notifications'
import type { Student } from './data/students'
import type { Fields } from './fields'
import { wibClock, wibDate } from './time'

/** Begins at the server's root, so that it leads to the same file from every base address. */
export const photoPath = ({ id }: Student) => `/api/uploads/foto/${id}.png`

export const studentItem = (student: Student) => ({
  id: student.id,
  noInduk: student.nis,
  nama: student.name,
  kamar: student.room,
  kelas: student.className,
  status: student.status,
  alamat: student.address,
  rfidUid: student.card,
  masterFoto: photoPath(student),
  kelasMadin: student.religiousClass,
  jenisKelamin: student.gender,
  namaOrangTua: student.parent,
  ...student.face,
})

export const attendanceItem = (row: AttendanceRow) => ({
  id: row.id,
  siswaId: row.student.id,
  namaSantri: row.student.name,
  namaKamar: row.student.room,
  kegiatanId: row.activityId,
  namaKegiatan: row.activityName,
  tanggal: wibDate(row.time),
  waktuScan: row.time.toISOString(),
  status: row.status,
  faceSimilarity: row.similarity,
  metodeVerifikasi: row.method,
  createdAt: row.time.toISOString(),
})

export const historyItem = (row: AttendanceRow, category: string) => ({
  id: row.id,
  tanggal: wibDate(row.time),
  waktuScan: wibClock(row.time),
  namaLengkap: row.student.name,
  nis: row.student.nis,
  namaAsrama: row.student.dormitory,
  namaKamar: row.student.room,
  namaKegiatan: row.activityName,
  kategori: category,
  status: row.status,
  faceSimilarity: row.similarity,
  metodeVerifikasi: row.method,
  faceSnapshotUrl: row.snapshot,
})

export const notificationItem = ({ changedAt: _, data, ...notification }: Notification) => ({
  ...notification,
  data: data && JSON.stringify(data),
})

/** For lists in which the latest stands first, by a date or a time as it is written. */
export const newestFirst =
  <T>(timeOf: (item: T) => unknown) =>
  (one: T, other: T) =>
    String(timeOf(other)).localeCompare(String(timeOf(one)))

/** "aktif" of the register is "Aktif" where people read it. */
export const statusOf = ({ status }: Student) => status.charAt(0).toUpperCase() + status.slice(1)

/** Whose record it is, as the lists for staff tell it. */
export const studentColumns = (student?: Student) => ({
  studentName: student?.name,
  studentNoInduk: student?.nis,
  studentKamar: student?.room,
  studentAsrama: student?.dormitory,
  studentKelas: student?.className,
})

export const camelCase = (row: FileRow): Fields =>
  Object.fromEntries(
    Object.entries(row).map(([key, value]) => [
      key.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase()),
      value,
    ]),
  )

export const inSnakeCase = (fields: Fields): Fields =>
  Object.fromEntries(
    Object.entries(fields).map(([key, value]) => [
      key.replace(/[A-Z]/g, letter => `_${letter.toLowerCase()}`),
      value,
    ]),
  )

/** Achievements, offices and scholarships of the students that the caller may see. */
export function profileItems(files: StudentFiles, sees: (studentId: string) => boolean) {
  const items = (rows: FileRow[]) =>
    rows.filter(row => sees(row.siswa_id)).map(row => ({ ...camelCase(row), santriId: row.siswa_id }))
  return {
    prestasi: items(files.prestasi),
    riwayatJabatan: items(files.jabatan),
    beasiswa: items(files.beasiswa),
  }
}
