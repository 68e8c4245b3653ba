import { type JsonMap, textOr, valueIn } from '@/core/json'
import type { MonitoringFilter } from '@/ui/monitoring-filter'
import { type Excuse, formatMonitoringDate, matchesExcuse, readExcuse } from './excuse'

export interface SakitExcuse extends Excuse {
  readonly jenisSakit: string
  /** What a search finds: the complaint where nobody named the illness. */
  readonly keluhan: string
  readonly tingkatKeparahan: string
  readonly tipeRawat: string
}

export const readSakit = (row: JsonMap): SakitExcuse => ({
  ...readExcuse(row),
  jenisSakit: textOr(row.jenis_sakit, ''),
  keluhan: textOr(valueIn(row, 'jenis_sakit', 'keluhan'), ''),
  tingkatKeparahan: textOr(row.tingkat_keparahan, ''),
  tipeRawat: textOr(row.tipe_rawat, '').replaceAll('_', ' '),
})

export const matchesSakitFilter = (record: SakitExcuse, wanted: MonitoringFilter, now: Date) =>
  matchesExcuse(record, [record.keluhan], wanted, now)

export const sakitPeriod = ({ start, end }: Excuse, pattern: string) =>
  `${formatMonitoringDate(start, pattern, '-')} s/d ${formatMonitoringDate(end, pattern, 'Masih Sakit')}`

/** Among many students the shorter one. */
export const shortSakitPeriod = ({ start, end }: Excuse) =>
  `${formatMonitoringDate(start, 'dd MMM', '')} s/d ${formatMonitoringDate(end, 'dd MMM yyyy', '')}`
