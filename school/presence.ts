import type { FileRow } from './data/files'
import type { Student } from './data/students'
import type { School } from './school'
import { wibDate } from './time'

/** Whether an excuse still counts: until its last day is over, or somebody has ended it. */
export function isOngoing({ now }: School, row: FileRow): boolean {
  const end = row.tanggal_selesai ?? row.tanggal_kembali
  return row.status_aktif !== false && (!end || String(end) >= wibDate(now()))
}

export const isSick = (school: School, { id }: Student) =>
  school.files.kesehatan.some(row => row.siswa_id === id && isOngoing(school, row))

export const isOut = ({ records }: School, { id }: Student) =>
  records.exitPermits.all().some(permit => permit.studentId === id && !permit.actualReturnTime)

export const isHome = ({ files }: School, { id }: Student) =>
  files.izinPulang.some(row => row.siswa_id === id && !row.actual_return_time)

export const isAway = (school: School, student: Student) => isOut(school, student) || isHome(school, student)
