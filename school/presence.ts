import type { FileRow } from './data/files'
import type { Student } from './data/students'
import { textOf } from './fields'
import type { School } from './school'
import { atWib, shiftDate } from './time'

export const firstDayOf = (row: FileRow) => row.tanggal_mulai ?? row.tanggal_berangkat
export const lastDayOf = (row: FileRow) => row.tanggal_selesai ?? row.tanggal_kembali

/** An excuse counts for whole days, unless it names hours. */
export const beginOf = (row: FileRow) => atWib(String(firstDayOf(row)), textOf(row.jam_berangkat) || '00:00')

/** Null while nobody knows when it ends. */
export function endOf(row: FileRow): Date | null {
  const day = lastDayOf(row)
  const clock = textOf(row.jam_kembali)
  if (!day) return null
  return clock ? atWib(String(day), clock) : atWib(shiftDate(String(day), 1))
}

/** Its time has passed, or somebody has ended it. */
export function isOver({ now }: School, row: FileRow): boolean {
  const end = endOf(row)
  return row.status_aktif === false || (end !== null && end <= now())
}

export const isOngoing = (school: School, row: FileRow) =>
  beginOf(row) <= school.now() && !isOver(school, row)

export const isSick = (school: School, { id }: Student) =>
  school.files.kesehatan.some(row => row.siswa_id === id && isOngoing(school, row))

export const isOut = ({ records }: School, { id }: Student) =>
  records.exitPermits.all().some(permit => permit.studentId === id && !permit.actualReturnTime)

export const isHome = ({ files }: School, { id }: Student) =>
  files.izinPulang.some(row => row.siswa_id === id && !row.actual_return_time)

export const isAway = (school: School, student: Student) => isOut(school, student) || isHome(school, student)
