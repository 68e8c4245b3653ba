import { type JsonMap, textOr, valueIn } from '@/core/json'
import { formatClock } from '@/core/time'
import type { MonitoringFilter } from '@/ui/monitoring-filter'
import { type Excuse, formatMonitoringDate, matchesExcuse, readExcuse } from './excuse'

export interface TugasExcuse extends Excuse {
  readonly jenisTugas: string
  readonly lokasi: string
  readonly penanggungJawab: string
  /** "07:30", where the duty does not take whole days. */
  readonly jamBerangkat: string
  readonly jamKembali: string
}

export function readTugas(row: JsonMap): TugasExcuse {
  const excuse = readExcuse(row)
  const clock = (...keys: string[]) => formatClock(textOr(valueIn(row, ...keys), ''))
  const status = textOr(row.status, '').toLowerCase()
  return {
    ...excuse,
    isActive: excuse.isActive || ['aktif', 'sedang tugas'].includes(status),
    jenisTugas: textOr(valueIn(row, 'jenis_tugas', 'jenisTugas'), ''),
    lokasi: textOr(row.lokasi, ''),
    penanggungJawab: textOr(valueIn(row, 'penanggung_jawab', 'penanggungJawab'), ''),
    jamBerangkat: clock('jam_berangkat', 'jamBerangkat'),
    jamKembali: clock('jam_kembali', 'jamKembali'),
  }
}

export function matchesTugasFilter(record: TugasExcuse, wanted: MonitoringFilter, now: Date): boolean {
  const { jenisTugas, lokasi, penanggungJawab, catatan } = record
  return matchesExcuse(record, [jenisTugas, lokasi, penanggungJawab, catatan], wanted, now)
}

export const tugasPeriod = ({ start, jamBerangkat, end, jamKembali }: TugasExcuse) =>
  `${withClock(start, jamBerangkat)} s/d ${withClock(end, jamKembali)}`

/** Stays on one line. The school writes "null" for a clock time that nobody gave. */
const withClock = (date: string, clock: string) =>
  [formatMonitoringDate(date), clock !== 'null' && clock]
    .filter(Boolean)
    .join(' · ')
    .replaceAll(' ', '\u00a0')
