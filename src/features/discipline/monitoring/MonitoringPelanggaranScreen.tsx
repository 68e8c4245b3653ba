import DoneIcon from '@mui/icons-material/CheckCircleOutlined'
import GavelIcon from '@mui/icons-material/GavelOutlined'
import { valueIn } from '@/core/json'
import { pelanggaranLogsOf, pelanggaranSummaryOf } from '@/core/portal'
import { byAnyRole, fromBundle, type MonitoringKind, MonitoringScreen, toneColours } from '@/ui/monitoring'
import { ConductSummary } from './ConductSummary'
import { PelanggaranLogCard, PelanggaranMonitorCard } from './ViolationCards'
import {
  isOfPlace,
  readViolation,
  readViolationAnswer,
  type Violation,
  violationQuery,
  violationsPerPage,
} from './violation'

const violationMonitoring: MonitoringKind<Violation> = {
  audience: byAnyRole,
  accentColor: toneColours.bad,
  isCounted: true,
  staff: {
    title: 'Monitoring Pelanggaran',
    source: {
      name: 'pelanggaran',
      path: 'violations',
      query: violationQuery,
      readAnswer: readViolationAnswer,
      readRecord: readViolation,
      matches: isOfPlace,
      isPagedBySchool: true,
      pageSize: violationsPerPage,
    },
    filters: {
      statusLabel: 'Status Sanksi',
      statusOptions: ['Belum Disanksi', 'Sudah Disanksi'],
      kategoriLabel: 'Kategori Pelanggaran',
      kategoriOptions: ['Ringan', 'Sedang', 'Berat'],
    },
    offlineText: 'Mode Offline — Menampilkan data pelanggaran dari cache',
    empty: {
      icon: <GavelIcon />,
      title: 'Tidak Ada Pelanggaran',
      message: 'Alhamdulillah, tidak ada catatan pelanggaran pada periode ini.',
      noMatch: 'Tidak ditemukan pelanggaran yang sesuai dengan filter.',
    },
    Card: PelanggaranMonitorCard,
    Summary: ({ summary }) => (
      <ConductSummary
        labels={['Total Poin', 'Belum Sanksi', 'Sudah Sanksi']}
        counts={summary && [summary.totalPoin, summary.belum, summary.sudah]}
      />
    ),
  },
  child: {
    title: 'Riwayat Pelanggaran',
    heading: 'Daftar Pelanggaran',
    records: fromBundle(bundle => pelanggaranLogsOf(bundle).map(readViolation)),
    empty: {
      icon: <DoneIcon />,
      title: 'Tidak Ada Pelanggaran',
      message: 'Alhamdulillah, catatan kedisiplinan sangat baik.',
    },
    Card: PelanggaranLogCard,
    Summary({ bundle }) {
      const summary = pelanggaranSummaryOf(bundle.data)
      return (
        <ConductSummary
          labels={['Poin Pelanggaran', 'Belum Disanksi', 'Sudah Disanksi']}
          counts={[
            valueIn(summary, 'totalPoinAktif', 'totalPoinKotor'),
            summary.belumSelesai,
            summary.sudahSelesai,
          ]}
        />
      )
    },
  },
}

export const MonitoringPelanggaranScreen = () => <MonitoringScreen kind={violationMonitoring} />
