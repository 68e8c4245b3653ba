import Button from '@mui/material/Button'
import { scanTimeText } from '@/core/portal'
import type { Container } from '@/core/state'
import { formatDateShortId, formatWib, parseYmdDate } from '@/core/time'
import { buildDetailRow } from '@/ui/details'
import { keysOf } from '@/ui/lists'
import { overlaysProvider, SheetTitle } from '@/ui/overlays'
import { tintOf } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import type { AttendanceLog } from './attendance'
import { colourOf } from './statuses'
import styles from './table.module.css'

const UNNAMED = 'Kegiatan Pesantren'

export function AttendanceTable({ logs }: { logs: readonly AttendanceLog[] }) {
  const container = useContainer()
  const keys = keysOf(logs, ({ tanggal, kegiatan, jamMulai }) => [tanggal, kegiatan, jamMulai])
  return (
    <div className={styles.table}>
      <p aria-hidden>
        <span>Tanggal</span>
        <span>Kegiatan</span>
        <span>Waktu</span>
        <span>Status</span>
      </p>
      <ul aria-label="Riwayat Absensi">
        {logs.map((log, index) => (
          <li key={keys[index]}>
            <button type="button" onClick={() => showStudentAttendanceDetail(container, log)}>
              <LogDay date={log.tanggal} />
              <span>{log.kegiatan || UNNAMED}</span>
              <span>{log.waktuScan || scanTimeText(log.jamMulai) || '-'}</span>
              <span>
                <StatusPill status={log.status} />
              </span>
            </button>
          </li>
        ))}
      </ul>
    </div>
  )
}

function LogDay({ date }: { date: unknown }) {
  const day = parseYmdDate(date)
  if (!day) return <span>-</span>
  return (
    <span>
      <b>{formatWib(day, 'd MMM')}</b> <small>{day.year}</small>
    </span>
  )
}

const StatusPill = ({ status }: { status: string }) => (
  <span className={styles.pill} style={tintOf(colourOf(status || 'Hadir'))}>
    {status || 'Hadir'}
  </span>
)

function showStudentAttendanceDetail(container: Container, log: AttendanceLog): void {
  const { tanggal, kegiatan, kategori, status, waktuScan, jamMulai, jamSelesai } = log
  const title = kegiatan || UNNAMED
  void container.get(overlaysProvider.notifier).sheet(
    close => (
      <>
        <SheetTitle title={title}>
          <StatusPill status={status} />
        </SheetTitle>
        <div className={styles.sheet}>
          {buildDetailRow('Tanggal', formatDateShortId(tanggal))}
          {buildDetailRow('Kategori', kategori || UNNAMED)}
          {buildDetailRow('Jadwal', `${jamMulai || '-'} s/d ${jamSelesai || '-'}`)}
          {buildDetailRow('Waktu Scan', waktuScan || '-')}
          <Button variant="contained" fullWidth onClick={() => close()}>
            Tutup
          </Button>
        </div>
      </>
    ),
    { label: title, width: 560 },
  )
}
