import ReportIcon from '@mui/icons-material/AnalyticsOutlined'
import { CardList, ListCard } from '@/ui/lists'
import { IconTile } from '@/ui/pieces'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import styles from './report.module.css'

const figures = [
  ['96%', 'Hadir'],
  ['3%', 'Izin'],
  ['1%', 'Alpha'],
]

const DONE = 'Telah Selesai'

const reports = [
  ['Laporan Absensi Mingguan', '12 Juni - 18 Juni 2026', DONE],
  ["Laporan Setoran Hafalan Qur'an", 'Bulan Juni 2026', 'Dalam Proses'],
  ['Laporan Kesehatan Santri', 'Kuartal 2 2026', DONE],
]

/** The same for everybody: the school has no reports to ask for yet. */
export const LaporanAkademikScreen = () => (
  <>
    <ScreenBar title="Laporan Akademik" />
    <ScreenContent>
      <section className={styles.summary}>
        <h2>Ringkasan Kehadiran Kelas</h2>
        <dl>
          {figures.map(([figure, label]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{figure}</dd>
            </div>
          ))}
        </dl>
      </section>
      <h2 className={styles.heading}>Daftar Laporan Terbaru</h2>
      <CardList label="Daftar Laporan Terbaru">
        {reports.map(([title, period, state]) => (
          <ListCard
            key={title}
            lead={
              <IconTile>
                <ReportIcon />
              </IconTile>
            }
            title={title}
            text={period}
            trailing={
              <span className={styles.state} data-done={state === DONE}>
                {state}
              </span>
            }
          />
        ))}
      </CardList>
    </ScreenContent>
  </>
)
