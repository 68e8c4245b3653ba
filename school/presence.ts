import type { Student } from './data/students'
import type { School } from './school'
import { wibDate } from './time'

export const isSick = ({ files, now }: School, { id }: Student) =>
  files.kesehatan.some(
    row => row.siswa_id === id && (!row.tanggal_selesai || String(row.tanggal_selesai) >= wibDate(now())),
  )

export const isOut = ({ records }: School, { id }: Student) =>
  records.exitPermits.all().some(permit => permit.studentId === id && !permit.actualReturnTime)

export const isHome = ({ files }: School, { id }: Student) =>
  files.izinPulang.some(row => row.siswa_id === id && !row.actual_return_time)

export const isAway = (school: School, student: Student) => isOut(school, student) || isHome(school, student)
