import { type JsonMap, textOr, valueIn } from '@/core/json'
import type { MonitoringFilter } from '@/ui/monitoring-filter'
import { type Excuse, formatMonitoringDate, matchesExcuse, readExcuse } from './excuse'

export interface SakitExcuse extends Excuse {
  /** The complaint where nobody named the illness. */
  readonly jenisSakit: string
  readonly tingkatKeparahan: string
  readonly tipeRawat: string
}

export const readSakit = (row: JsonMap): SakitExcuse => ({
  ...readExcuse(row),
  jenisSakit: textOr(valueIn(row, 'jenis_sakit', 'jenisSakit'), '') || textOr(row.keluhan, ''),
  tingkatKeparahan: textOr(valueIn(row, 'tingkat_keparahan', 'tingkatKeparahan'), ''),
  tipeRawat: textOr(valueIn(row, 'tipe_rawat', 'tipeRawat'), '').replaceAll('_', ' '),
})

export const matchesSakitFilter = (record: SakitExcuse, wanted: MonitoringFilter, now: Date) =>
  matchesExcuse(record, [record.jenisSakit], wanted, now)

export const sakitPeriod = ({ start, end }: Excuse, pattern: string) =>
  `${formatMonitoringDate(start, pattern, '-')} s/d ${formatMonitoringDate(end, pattern, 'Masih Sakit')}`

/** A shorter text for the list of many students. */
export const shortSakitPeriod = ({ start, end }: Excuse) =>
  `${formatMonitoringDate(start, 'dd MMM', '')} s/d ${formatMonitoringDate(end, 'dd MMM yyyy', '')}`
