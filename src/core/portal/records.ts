import { asJsonMap, isJsonMap, type JsonMap, mapsIn, textOr, valueIn } from '@/core/json'
import { lenientInt } from '@/core/numbers'
import { formatWib, parseYmdDate, readInstant, toWib } from '@/core/time'
import type { SantriProfileBundle } from './bundle'
import { isFemaleProfile, nameIn } from './profile'
import { BagianPortal } from './sections'

/** The exit permits, or those to go home. */
export function izinListOf({ data }: SantriProfileBundle, home: boolean) {
  const profile = asJsonMap(data.profil)
  return mapsIn(home ? data.izinPulang : data.izinKeluar).map(permit => ({
    ...permit,
    id: valueIn(permit, 'id'),
    reason: valueIn(permit, 'reason'),
    exitTime: valueIn(permit, 'exit_time', 'exitTime'),
    estimatedReturnTime: valueIn(permit, 'estimated_return_time', 'estimatedReturnTime'),
    actualReturnTime: valueIn(permit, 'actual_return_time', 'actualReturnTime'),
    status: valueIn(permit, 'status'),
    type: valueIn(permit, 'type'),
    studentName: nameIn(profile),
    studentNoInduk: valueIn(profile, 'nis'),
    studentKamar: valueIn(profile, 'kamar'),
    studentKelas: valueIn(profile, 'kelas'),
  }))
}

export function pelanggaranLogsOf({ data }: Pick<SantriProfileBundle, 'data'>) {
  return mapsIn(asJsonMap(data.pelanggaran).logs).map(log => {
    const reporter = valueIn(log, 'pencatat_nama', 'reporterName')
    return {
      ...log,
      id: valueIn(log, 'id'),
      timestamp: valueIn(log, 'timestamp'),
      ruleCode: valueIn(log, 'rule_code_snapshot', 'ruleCode'),
      ruleName: valueIn(log, 'rule_name_snapshot', 'ruleName') ?? 'Pelanggaran',
      points: valueIn(log, 'points_snapshot', 'points') ?? 0,
      category: textOr(valueIn(log, 'kategori', 'category'), 'Ringan'),
      sanctionDesc: textOr(log.direct_consequence_snapshot, textOr(log.sanction_desc_snapshot)),
      sanctionStatus: valueIn(log, 'sanction_status', 'sanctionStatus') ?? 'belum',
      sanctionCompletedAt: valueIn(log, 'sanction_completed_at', 'sanctionCompletedAt'),
      coachingDesc: valueIn(log, 'coaching_desc_snapshot', 'coachingDesc'),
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
    id: valueIn(row, 'id'),
    tingkat: valueIn(row, 'tingkat'),
    penyelenggara: valueIn(row, 'penyelenggara'),
    deskripsi: valueIn(row, 'deskripsi'),
    namaPrestasi: valueIn(row, 'nama_prestasi', 'namaPrestasi'),
    jenisPrestasi: valueIn(row, 'jenis_prestasi', 'jenisPrestasi'),
    tanggalPrestasi: valueIn(row, 'tanggal_prestasi', 'tanggalPrestasi'),
    tahunAjaran: valueIn(row, 'tahun_ajaran', 'tahunAjaran'),
    kategoriJuara: valueIn(row, 'kategori_juara', 'kategoriJuara'),
    ...evidenceOf(row),
  }))
}

/** The totals of the violations, counted here when the school does not send them. */
export function pelanggaranSummaryOf(data: JsonMap): JsonMap {
  const { summary } = asJsonMap(data.pelanggaran)
  if (isJsonMap(summary)) return summary
  const all = pelanggaranLogsOf({ data })
  const done = all.filter(({ sanctionStatus }) => String(sanctionStatus).toLowerCase() === 'sudah')
  const points = (list: typeof all) => list.reduce((total, log) => total + lenientInt(log.points), 0)
  return {
    totalPoinAktif: points(all) - points(done),
    totalPoinPemulihan: points(done),
    totalKasus: all.length,
    belumSelesai: all.length - done.length,
    sudahSelesai: done.length,
  }
}

export function kesehatanListOf({ data }: SantriProfileBundle, now = new Date()) {
  const profile = asJsonMap(data.profil)
  return mapsIn(data.kesehatan).map(row => ({
    ...row,
    status_aktif: isActiveRow(row, valueIn(row, 'tanggal_selesai'), now),
    ...studentColumnsOf(profile),
    nama_asrama: valueIn(profile, 'asrama'),
  }))
}

/** Absences on duty. */
export function tugasListOf({ data }: SantriProfileBundle, now = new Date()) {
  const profile = asJsonMap(data.profil)
  return mapsIn(data.tugas).map(row => ({
    ...row,
    status_aktif: isActiveRow(row, valueIn(row, 'tanggal_kembali', 'tanggalKembali'), now),
    ...studentColumnsOf(profile),
  }))
}

/** The time of day by the school's clock, of a moment or of a text that holds one. */
export function scanTimeText(value: unknown): string {
  const text = textOr(value, '')
  const clock = /\d{2}:\d{2}/.exec(text)?.[0] ?? ''
  if (clock && !text.includes('T')) return clock
  const instant = readInstant(text)
  return instant ? formatWib(instant, 'HH:mm') : clock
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

const isActiveRow = (row: JsonMap, end: unknown, now: Date): boolean =>
  typeof row.status_aktif === 'boolean' ? row.status_aktif : isStillActive(end, now)

const studentColumnsOf = (profile: JsonMap) => ({
  nama_lengkap: nameIn(profile),
  nis: valueIn(profile, 'nis'),
  nama_kamar: valueIn(profile, 'kamar'),
  nama_kelas: valueIn(profile, 'kelas'),
})

function evidenceOf(row: JsonMap) {
  const buktiFoto = valueIn(row, 'bukti_foto', 'buktiFoto')
  return { buktiFoto, hasBuktiFoto: row.has_bukti_foto === true || textOr(buktiFoto, '') !== '' }
}
