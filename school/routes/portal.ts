/*
 * Gives a family, or a student, the whole file of one child in a single answer. The session's
 * account decides which children can be chosen; fileOf then gathers the chosen one's rows from
 * files and records, with helpers for profile, permits, violations and attendance. Nothing is
 * changed here.
 */
import { Hono } from 'hono'
import { isAttended } from '@/core/kegiatan'
import type { FileRow } from '../data/files'
import { isCardBlocked } from '../data/merchants'
import { violationRules } from '../data/rules'
import type { Student } from '../data/students'
import { type Fields, Refusal } from '../fields'
import type { Routes, SchoolEnv } from '../http'
import { isHome, isOut, isOver, isSick } from '../presence'
import type { School } from '../school'
import { wibClock, wibDate } from '../time'
import { photoPath, statusOf } from '../wire'

export const portal: Routes = school =>
  // Teachers and guards may have children here too.
  new Hono<SchoolEnv>().get('/portal-santri', c => {
    const { account, role } = c.get('session')
    // Ids without a known student drop out, because flatMap flattens the empty list away.
    const family = account.students.flatMap(id => school.studentById(id) ?? [])
    const wanted = c.req.query('siswa_id')
    // The wanted child is looked up only within the family, so an id from outside it is refused.
    // Without a wanted id the first child is shown, and an account with no children gets hasData
    // false rather than an error.
    const student = wanted ? family.find(({ id }) => id === wanted) : family[0]
    if (wanted && !student) throw new Refusal(403, 'Santri ini tidak terhubung dengan akun Anda.')
    if (!student)
      return c.json({
        success: true,
        hasData: false,
        message: 'Akun Anda belum terhubung dengan data santri.',
      })
    return c.json({
      success: true,
      hasData: true,
      daftarAnak: family.map(child => ({
        id: child.id,
        nama_lengkap: child.name,
        nis: child.nis,
        jenis_kelamin: child.gender,
        relationship: role === 'santri' ? 'Diri Sendiri' : 'Anak Kandung',
        foto: photoPath(child),
      })),
      data: fileOf(school, student),
    })
  })

function fileOf(school: School, student: Student) {
  const { files } = school
  // Keeps the order of the source list, which the balance below relies on.
  const rows = (list: FileRow[]) => list.filter(row => row.siswa_id === student.id)
  // Adds whether the excuse still holds, judged by isOver at the time of the request.
  const excuses = (list: FileRow[]) => rows(list).map(row => ({ ...row, status_aktif: !isOver(school, row) }))
  // Every row needs the key as a number: a missing one gives NaN and spoils the whole total. An
  // empty list gives 0.
  const sum = (list: FileRow[], key: string) => list.reduce((total, row) => total + Number(row[key]), 0)
  // Without bills the totals are 0, yet statusLunas is false, as it asks for at least one bill.
  const bills = rows(files.tagihan)
  const movements = rows(files.mutasi)
  // The balance after the first movement counts as the current one, so the student's latest
  // movement must come first in files.mutasi. Without movements it is 0.
  const balance = Number(movements[0]?.balance_after ?? 0)
  // Worked out once, so that the percentage under kpi and the one under absensi are the same.
  const attendance = attendanceOf(school, student)
  const account_number = `77${student.nis}`
  const isLocked = isCardBlocked(student)
  const totals = {
    totalTagihan: sum(bills, 'final_amount'),
    totalPotonganBeasiswa: sum(bills, 'scholarship_amount'),
    totalDibayar: sum(bills, 'paid_amount'),
    totalSisaTagihan: sum(bills, 'remaining_amount'),
  }
  // Rows from the files go out under their own column names, while permits and violations from the
  // records are renamed by their helpers. For haid, null means that the list does not apply to the
  // student, unlike an empty list.
  return {
    profil: profileOf(student),
    kpi: {
      nomorRekening: account_number,
      saldoTabungan: balance,
      ...totals,
      persentaseKehadiran: attendance.ringkasan.persentase,
      sedangSakit: isSick(school, student),
      sedangKeluar: isOut(school, student),
      sedangPulang: isHome(school, student),
    },
    izinKeluar: exitPermitsOf(school, student),
    izinPulang: rows(files.izinPulang),
    pelanggaran: violationsOf(school, student),
    prestasi: rows(files.prestasi),
    kesehatan: excuses(files.kesehatan),
    tugas: excuses(files.tugas),
    haid: student.gender === 'Perempuan' ? excuses(files.haid) : null,
    absensi: attendance,
    beasiswa: rows(files.beasiswa),
    tagihan: {
      ringkasan: {
        sisaTagihan: totals.totalSisaTagihan,
        totalDibayar: totals.totalDibayar,
        totalPotonganBeasiswa: totals.totalPotonganBeasiswa,
        statusLunas: bills.length > 0 && totals.totalSisaTagihan === 0,
      },
      daftar: bills,
      pembayaran: rows(files.pembayaran),
    },
    tabungan: {
      // Whoever has never paid anything in has no account.
      account:
        movements.length === 0
          ? null
          : {
              account_number,
              current_balance: balance,
              is_locked: isLocked,
              lock_reason: isLocked ? 'Kartu dilaporkan hilang' : null,
            },
      mutasi: movements,
    },
  }
}

/**
 * Here status is worked out by statusOf, while status_mukim is the same for everybody.
 */
const profileOf = (student: Student) => ({
  id: student.id,
  nama_lengkap: student.name,
  nis: student.nis,
  jenis_kelamin: student.gender,
  foto: photoPath(student),
  tempat_lahir: student.birthPlace,
  tanggal_lahir: student.birthDate,
  asrama: student.dormitory,
  kamar: student.room,
  kelas: student.className,
  lembaga: student.institution,
  kelas_madin: student.religiousClass,
  status: statusOf(student),
  status_mukim: 'Mukim',
  alamat_lengkap: student.address,
  nama_wali: student.parent,
  rfid_uid: student.card,
})

/**
 * Renames the records' fields to the snake_case form that the rows from the files have.
 */
const exitPermitsOf = ({ records }: School, student: Student) =>
  records.exitPermits
    .all()
    .filter(permit => permit.studentId === student.id)
    .map(permit => ({
      id: permit.id,
      reason: permit.reason,
      exit_time: permit.exitTime,
      estimated_return_time: permit.estimatedReturnTime,
      actual_return_time: permit.actualReturnTime,
      status: permit.status,
      type: 'keluar',
    }))

/**
 * Splits the points by whether the sanction is done. With violations of 10, 5 and 20 points, of
 * which the 5 are done, totalPoinKotor is 35, totalPoinPemulihan 5 and totalPoinAktif 30. The log
 * takes rule name and points from the violation itself, but looks its category up in the present
 * rules.
 */
function violationsOf({ records, accounts }: School, student: Student) {
  const violations = records.violations.all().filter(violation => violation.studentId === student.id)
  const points = (list: Fields[]) => list.reduce((total, violation) => total + Number(violation.points), 0)
  const done = violations.filter(violation => violation.sanctionStatus === 'sudah')
  return {
    summary: {
      totalPoinAktif: points(violations) - points(done),
      totalPoinKotor: points(violations),
      totalPoinPemulihan: points(done),
      totalKasus: violations.length,
      belumSelesai: violations.length - done.length,
      sudahSelesai: done.length,
    },
    logs: violations.map(violation => ({
      id: violation.id,
      timestamp: violation.timestamp,
      rule_code_snapshot: violation.ruleId,
      rule_name_snapshot: violation.ruleName,
      points_snapshot: violation.points,
      sanction_desc_snapshot: violation.sanctionDesc,
      sanction_status: violation.sanctionStatus,
      kategori: violationRules.find(({ id }) => id === violation.ruleId)?.categoryId,
      pencatat_nama: accounts.find(({ id }) => id === violation.userId)?.name,
      has_bukti_foto: Boolean(violation.buktiFoto),
    })),
  }
}

function attendanceOf({ attendance, activities }: School, student: Student) {
  // Compares the objects themselves, so the student must be the very one that the attendance rows
  // refer to; a copy would match no row.
  const rows = attendance.rows(row => row.student === student)
  const count = (status: string) => rows.filter(row => row.status === status).length
  // What counts as present is left to isAttended, not to the counts below. With 17 of 20 rows
  // present the percentage is 85; with no rows at all it is 100, not a division by 0.
  const present = rows.filter(row => isAttended(row.status)).length
  return {
    ringkasan: {
      total: rows.length,
      hadir: count('Hadir'),
      terlambat: count('Terlambat'),
      izin: count('Izin'),
      sakit: count('Sakit'),
      alpa: count('Alpa'),
      persentase: rows.length > 0 ? Math.round((present * 100) / rows.length) : 100,
    },
    logs: rows.map(row => {
      // A row whose activity is no longer found keeps its own name and time, with an empty
      // category and null hours.
      const activity = activities.find(({ id }) => id === row.activityId)
      return {
        tanggal: wibDate(row.time),
        nama_kegiatan: row.activityName,
        kategori: activity?.kategori ?? '',
        status: row.status,
        waktu_scan: wibClock(row.time),
        jam_mulai: activity?.jamMulai ?? null,
        jam_selesai: activity?.jamSelesai ?? null,
      }
    }),
  }
}
