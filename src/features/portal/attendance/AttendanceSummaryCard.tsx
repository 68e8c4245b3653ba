import { periodeLabel } from '@/core/time'
import { FilterTiles } from '@/ui/found-records'
import { tintOf } from '@/ui/pieces'
import type { AttendanceFilter, AttendanceSummary } from './attendance'
import styles from './attendance.module.css'
import { type AttendanceStatus, attendanceStatuses, statusColours } from './statuses'

interface AttendanceSummaryCardProps {
  summary: AttendanceSummary
  filter: AttendanceFilter
  onStatus: (status: AttendanceStatus | null) => void
}

export function AttendanceSummaryCard({ summary, filter, onStatus }: AttendanceSummaryCardProps) {
  const { total, persentase } = summary
  const { periode, status } = filter
  return (
    <section className={styles.summary} aria-label="Ringkasan Kehadiran">
      <header style={tintOf(colourOfShare(persentase))}>
        <p>
          <b>Ringkasan Kehadiran</b>
          {total} catatan{periode !== 'semua' && ` • ${periodeLabel(periode, filter)}`}
        </p>
        <strong>{persentase}%</strong>
        <progress aria-label="Kehadiran" max={100} value={persentase} />
      </header>
      <FilterTiles
        tiles={attendanceStatuses.map(key => ({
          key,
          label: key,
          value: summary[key.toLowerCase() as Lowercase<typeof key>],
          color: statusColours[key],
        }))}
        chosen={status}
        onChoose={onStatus}
        hint="Ketuk kotak status di atas untuk menyaring tabel."
      />
    </section>
  )
}

function colourOfShare(percent: number): string | undefined {
  if (percent >= 85) return undefined
  return percent < 70 ? 'var(--error)' : '#D97706'
}
