import { type JsonMap, valueIn } from '@/core/json'
import { isPermitOut } from '@/core/portal'
import { formatWib, readInstant } from '@/core/time'
import { anyHolds } from '@/ui/monitoring'
import { isInPeriod, type MonitoringFilter } from '@/ui/monitoring-filter'

/** A student's leave, to go out for a while or to go home. What the school left out is an empty text. */
export interface Permit {
  readonly id: unknown
  readonly name: string
  readonly nis: string
  readonly kamar: string
  readonly asrama: string
  readonly kelas: string
  readonly reason: string
  readonly petugas: string
  readonly exitTime: Date | null
  readonly estimatedReturnTime: Date | null
  readonly actualReturnTime: Date | null
  /** As the school wrote it, in lower case. */
  readonly status: string
  /** Judged by the whole record: a recorded return counts, too. */
  readonly isOut: boolean
  /** Judged by the status alone, as the rows for staff are. */
  readonly isMarkedOut: boolean
}

export function readPermit(row: JsonMap): Permit {
  const text = (...keys: string[]) => String(valueIn(row, ...keys) ?? '')
  const status = text('status').toLowerCase()
  return {
    id: row.id,
    name: text('studentName', 'nama_lengkap', 'nama'),
    nis: text('studentNoInduk', 'nis', 'noInduk'),
    kamar: text('studentKamar', 'nama_kamar', 'kamar'),
    asrama: text('studentAsrama', 'nama_asrama', 'asrama'),
    kelas: text('studentKelas', 'nama_kelas', 'kelas'),
    reason: text('reason', 'keperluan', 'keterangan'),
    petugas: text('petugasInput', 'petugas_input'),
    exitTime: readInstant(row.exitTime),
    estimatedReturnTime: readInstant(row.estimatedReturnTime),
    actualReturnTime: readInstant(row.actualReturnTime),
    status,
    isOut: isPermitOut(row),
    isMarkedOut: status === 'keluar' || (row.status ?? null) === null,
  }
}

/** Back later than was agreed, or still out after that. */
export function isOverdue(permit: Permit, isOut: boolean, now: Date): boolean {
  const { estimatedReturnTime: agreed, actualReturnTime: back } = permit
  return agreed !== null && ((back !== null && back > agreed) || (isOut && now > agreed))
}

export function matchesIzinFilter(permit: Permit, wanted: MonitoringFilter, now: Date): boolean {
  const { name, nis, reason, kamar, asrama, kelas, exitTime, isOut } = permit
  return (
    anyHolds(wanted.search, name, nis, reason) &&
    anyHolds(wanted.kamar, kamar, asrama) &&
    anyHolds(wanted.kelas, kelas) &&
    hasStatus(permit, wanted.status, now) &&
    // A student who is still out is out today, whenever they left.
    (exitTime === null || isInPeriod(exitTime, wanted, isOut ? now : exitTime))
  )
}

function hasStatus(permit: Permit, wanted: string, now: Date): boolean {
  if (wanted === 'terlambat') return isOverdue(permit, permit.status === 'keluar', now)
  return !['keluar', 'kembali'].includes(wanted) || permit.status === wanted
}

/** An unknown time is "-", followed by "WIB" where the pattern has it. */
export function permitTime(moment: Date | null, pattern: string): string {
  return moment ? formatWib(moment, pattern) : pattern.endsWith(' WIB') ? '- WIB' : '-'
}
