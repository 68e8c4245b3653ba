import { parseYmdDate, toWib } from '@/core/time'
import type { SantriProfileBundle } from './bundle'
import { asJsonMap, type JsonMap, mapsIn, textOr } from './json'
import { isFemaleProfile } from './profile'
import { BagianPortal } from './sections'

/** The exit permits, or those to go home. */
export function izinListOf({ data }: SantriProfileBundle, home: boolean) {
  const profile = asJsonMap(data.profil)
  return mapsIn(home ? data.izinPulang : data.izinKeluar).map(permit => ({
    ...permit,
    id: firstOf(permit, 'id'),
    reason: firstOf(permit, 'reason'),
    exitTime: firstOf(permit, 'exit_time', 'exitTime'),
    estimatedReturnTime: firstOf(permit, 'estimated_return_time', 'estimatedReturnTime'),
    actualReturnTime: firstOf(permit, 'actual_return_time', 'actualReturnTime'),
    status: firstOf(permit, 'status'),
    type: firstOf(permit, 'type'),
    studentName: firstOf(profile, 'nama_lengkap'),
    studentNoInduk: firstOf(profile, 'nis'),
    studentKamar: firstOf(profile, 'kamar'),
    studentKelas: firstOf(profile, 'kelas'),
  }))
}

export function pelanggaranLogsOf({ data }: SantriProfileBundle) {
  return mapsIn(asJsonMap(data.pelanggaran).logs).map(log => {
    const reporter = firstOf(log, 'pencatat_nama', 'reporterName')
    return {
      ...log,
      id: firstOf(log, 'id'),
      timestamp: firstOf(log, 'timestamp'),
      ruleCode: firstOf(log, 'rule_code_snapshot', 'ruleCode'),
      ruleName: firstOf(log, 'rule_name_snapshot', 'ruleName') ?? 'Pelanggaran',
      points: firstOf(log, 'points_snapshot', 'points') ?? 0,
      category: textOr(firstOf(log, 'kategori', 'category'), 'Ringan'),
      sanctionDesc: textOr(log.direct_consequence_snapshot, textOr(log.sanction_desc_snapshot)),
      sanctionStatus: firstOf(log, 'sanction_status', 'sanctionStatus') ?? 'belum',
      sanctionCompletedAt: firstOf(log, 'sanction_completed_at', 'sanctionCompletedAt'),
      coachingDesc: firstOf(log, 'coaching_desc_snapshot', 'coachingDesc'),
      pencatatNama: reporter,
      reporterName: reporter,
      ...evidenceOf(log),
      isRepeat: log.is_repeat === true || log.isRepeat === true,
    }
  })
}

export function prestasiListOf({ data }: SantriProfileBundle) {
  return mapsIn(data.prestasi).map(row => ({
    ...row,
    id: firstOf(row, 'id'),
    tingkat: firstOf(row, 'tingkat'),
    penyelenggara: firstOf(row, 'penyelenggara'),
    deskripsi: firstOf(row, 'deskripsi'),
    namaPrestasi: firstOf(row, 'nama_prestasi', 'namaPrestasi'),
    jenisPrestasi: firstOf(row, 'jenis_prestasi', 'jenisPrestasi'),
    tanggalPrestasi: firstOf(row, 'tanggal_prestasi', 'tanggalPrestasi'),
    tahunAjaran: firstOf(row, 'tahun_ajaran', 'tahunAjaran'),
    kategoriJuara: firstOf(row, 'kategori_juara', 'kategoriJuara'),
    ...evidenceOf(row),
  }))
}

export function kesehatanListOf({ data }: SantriProfileBundle, now = new Date()) {
  const profile = asJsonMap(data.profil)
  return mapsIn(data.kesehatan).map(row => ({
    ...row,
    status_aktif: isActiveRow(row, firstOf(row, 'tanggal_selesai'), now),
    ...studentColumnsOf(profile),
    nama_asrama: firstOf(profile, 'asrama'),
  }))
}

/** Absences on duty. */
export function tugasListOf({ data }: SantriProfileBundle, now = new Date()) {
  const profile = asJsonMap(data.profil)
  return mapsIn(data.tugas).map(row => ({
    ...row,
    status_aktif: isActiveRow(row, firstOf(row, 'tanggal_kembali', 'tanggalKembali'), now),
    ...studentColumnsOf(profile),
  }))
}

/** What ends today is still active, and so is what has no end. */
export function isStillActive(end: unknown, now = new Date()): boolean {
  if (textOr(end, '') === '') return true
  const lastDay = parseYmdDate(end)
  return lastDay !== null && lastDay >= toWib(now).startOfDay()
}

export function portalSectionsOf(bundle: SantriProfileBundle): BagianPortal[] {
  const sections = Object.keys(BagianPortal) as BagianPortal[]
  return hasHaidSection(bundle) ? sections : sections.filter(section => section !== 'haid')
}

export const hasHaidSection = (bundle: SantriProfileBundle): boolean =>
  (bundle.data.haid ?? null) !== null && isFemaleProfile(bundle)

/** The school's answers write a field in one of several ways; the first that is there counts. */
const firstOf = (row: JsonMap, ...keys: string[]): unknown =>
  keys.map(key => row[key]).find(value => value !== undefined && value !== null) ?? null

const isActiveRow = (row: JsonMap, end: unknown, now: Date): boolean =>
  typeof row.status_aktif === 'boolean' ? row.status_aktif : isStillActive(end, now)

const studentColumnsOf = (profile: JsonMap) => ({
  nama_lengkap: firstOf(profile, 'nama_lengkap'),
  nis: firstOf(profile, 'nis'),
  nama_kamar: firstOf(profile, 'kamar'),
  nama_kelas: firstOf(profile, 'kelas'),
})

function evidenceOf(row: JsonMap) {
  const buktiFoto = firstOf(row, 'bukti_foto', 'buktiFoto')
  return { buktiFoto, hasBuktiFoto: row.has_bukti_foto === true || textOr(buktiFoto, '') !== '' }
}
