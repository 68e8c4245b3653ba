import { asJsonMap, isJsonMap, type JsonMap, mapsIn, textOr } from '@/core/json'
import { parseDecimal } from '@/core/numbers'
import { scanTimeText } from '@/core/portal'
import { formatClock, type Period, periodTest } from '@/core/time'
import type { AttendanceStatus } from './statuses'

/** One activity at which the student was or was missing. What the school doesn't tell is empty. */
export interface AttendanceLog {
  readonly tanggal: unknown
  readonly kegiatan: string
  readonly kategori: string
  readonly status: string
  /** "06:45" */
  readonly waktuScan: string
  readonly jamMulai: string
  readonly jamSelesai: string
}

export interface AttendanceFilter extends Period {
  readonly status: AttendanceStatus | null
  readonly search: string
}

export const noFilter: AttendanceFilter = { status: null, search: '', periode: 'semua', rentang: null }

export const isFilterActive = ({ status, search, periode }: AttendanceFilter): boolean =>
  status !== null || periode !== 'semua' || search.trim() !== ''

export const studentAttendanceLogs = (data: JsonMap): AttendanceLog[] =>
  mapsIn(asJsonMap(data.absensi).logs).map(log => ({
    tanggal: log.tanggal,
    kegiatan: textOr(log.nama_kegiatan, ''),
    kategori: textOr(log.kategori, ''),
    status: textOr(log.status, ''),
    waktuScan: scanTimeText(log.waktu_scan),
    jamMulai: formatClock(textOr(log.jam_mulai, '')),
    jamSelesai: formatClock(textOr(log.jam_selesai, '')),
  }))

export function filterStudentAttendanceLogs(
  logs: readonly AttendanceLog[],
  filter: Partial<AttendanceFilter>,
  now: Date,
): AttendanceLog[] {
  const { status, search, ...period } = { ...noFilter, ...filter }
  const isInPeriod = periodTest(period, now)
  const wanted = search.trim().toLowerCase()
  return logs.filter(
    log =>
      (!status || isSameStatus(log.status, status)) &&
      [log.kegiatan, log.kategori].some(text => text.toLowerCase().includes(wanted)) &&
      isInPeriod(log.tanggal),
  )
}

const isSameStatus = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()

export interface AttendanceSummary extends Readonly<ReturnType<typeof countsOf>> {
  readonly total: number
  readonly persentase: number
}

/**
 * The school's own figures, which may cover more records than it has sent. With a period or a search, `matching` is
 * counted instead.
 */
export function summarizeStudentAttendance(
  data: JsonMap,
  matching: readonly AttendanceLog[],
  { periode, search }: AttendanceFilter,
): AttendanceSummary {
  const { ringkasan } = asJsonMap(data.absensi)
  if (periode === 'semua' && !search.trim() && isJsonMap(ringkasan)) {
    const figure = (key: string, otherwise = 0) =>
      Math.trunc(parseDecimal(String(ringkasan[key] ?? '')) ?? otherwise)
    return {
      ...countsOf(figure),
      total: figure('total', matching.length),
      persentase: figure('persentase', 100),
    }
  }
  const counts = countsOf(status => matching.filter(log => isSameStatus(log.status, status)).length)
  const total = matching.length
  const present = counts.hadir + counts.terlambat
  return { ...counts, total, persentase: total > 0 ? Math.round((present * 100) / total) : 100 }
}

const countsOf = (count: (status: string) => number) => ({
  hadir: count('hadir'),
  terlambat: count('terlambat'),
  izin: count('izin'),
  sakit: count('sakit'),
  alpa: count('alpa'),
})
