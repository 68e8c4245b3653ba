import { type JsonMap, textOr, valueIn } from '@/core/json'
import { formatWib, parseYmdDate, readInstant } from '@/core/time'
import { anyHolds } from '@/ui/monitoring'
import { isInPeriod, type MonitoringFilter } from '@/ui/monitoring-filter'

/** Why a student is not at activities and prayers. What the school left out is an empty text. */
export interface Excuse {
  readonly id: unknown
  readonly name: string
  readonly nis: string
  readonly kamar: string
  readonly asrama: string
  readonly kelas: string
  /** Its first and last day, as the school wrote them. */
  readonly start: string
  readonly end: string
  readonly isActive: boolean
  readonly catatan: string
  readonly petugas: string
}

export function readExcuse(row: JsonMap): Excuse {
  const text = (...keys: string[]) => textOr(valueIn(row, ...keys), '')
  return {
    id: row.id,
    name: text('nama_lengkap', 'namaLengkap', 'studentName', 'nama'),
    nis: text('nis', 'studentNoInduk', 'noInduk'),
    kamar: text('nama_kamar', 'studentKamar', 'kamar'),
    asrama: text('nama_asrama', 'studentAsrama', 'asrama'),
    kelas: text('nama_kelas', 'studentKelas', 'kelas'),
    start: text('tanggal_mulai', 'tanggal_berangkat', 'tanggalBerangkat'),
    end: text('tanggal_selesai', 'tanggal_kembali', 'tanggalKembali'),
    isActive: row.status_aktif === true,
    catatan: text('catatan'),
    petugas: text('petugas_input', 'petugasInput'),
  }
}

/** `texts` are what a search finds besides the student. */
export function matchesExcuse(excuse: Excuse, texts: string[], wanted: MonitoringFilter, now: Date): boolean {
  const { name, nis, kamar, asrama, kelas } = excuse
  return (
    anyHolds(wanted.search, name, nis, ...texts) &&
    anyHolds(wanted.kamar, kamar, asrama) &&
    anyHolds(wanted.kelas, kelas) &&
    hasStatus(excuse, wanted.status) &&
    isOfPeriod(excuse, wanted, now)
  )
}

function hasStatus({ isActive }: Excuse, wanted: string): boolean {
  if (wanted === 'selesai') return !isActive
  return isActive || !['aktif', 'sedang tugas'].includes(wanted)
}

function isOfPeriod({ start, end, isActive }: Excuse, wanted: MonitoringFilter, now: Date): boolean {
  const first = readInstant(start)
  const last = readInstant(end || start)
  if (!first || !last) return true
  // An excuse that still goes on covers today, even if it should have ended before.
  return isInPeriod(first, wanted, isActive && last < now ? now : last)
}

/** The school's day. A text that is no date stays as it is. */
export function formatMonitoringDate(text: string, pattern = 'dd MMM yyyy', unknown = text || '-'): string {
  const day = parseYmdDate(text)
  return day ? formatWib(day, pattern) : unknown
}
