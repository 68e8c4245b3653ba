import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import MoreTimeIcon from '@mui/icons-material/MoreTimeOutlined'
import StaffIcon from '@mui/icons-material/SupportAgentOutlined'
import WaterDropIcon from '@mui/icons-material/WaterDropOutlined'
import {
  factsLine,
  labelValueRow,
  type MonitoringKind,
  MonitoringScreen,
  noteLine,
  studentRows,
  toneColours,
} from '@/ui/monitoring'
import { InfoChip } from '@/ui/pieces'
import { ExcuseCard, sheetNote } from './ExcuseCard'
import { childHaidRecords, formatHaidPeriod, type HaidExcuse, matchesHaidFilter, readHaid } from './haid'

function HaidRecordCard({ record }: { record: HaidExcuse }) {
  const { name, nis, kamar, kelas, isActive, catatan } = record
  return (
    <ExcuseCard
      isActive={isActive}
      status={isActive ? { label: 'SEDANG HAID', tone: 'current' } : { label: 'SELESAI', tone: 'good' }}
      icon={<WaterDropIcon />}
      title={name || '-'}
      text={factsLine(`NIS: ${nis || '-'}`, kamar, kelas)}
      sheet={{
        title: 'Detail Catatan Haid',
        status: isActive ? 'Sedang Haid' : 'Selesai',
        rows: <HaidDetails record={record} />,
      }}
    >
      <InfoChip icon={<CalendarIcon />} label={formatHaidPeriod(record)} color={toneColours.current} />
      {catatan && noteLine('Catatan', catatan)}
    </ExcuseCard>
  )
}

function HaidDetails({ record }: { record: HaidExcuse }) {
  const { alasanPerpanjangan, catatan, petugas } = record
  return (
    <>
      {studentRows(record)}
      {labelValueRow(<CalendarIcon />, 'Periode Haid', formatHaidPeriod(record))}
      {alasanPerpanjangan && labelValueRow(<MoreTimeIcon />, 'Alasan Perpanjangan', alasanPerpanjangan)}
      {catatan && sheetNote('Catatan', catatan)}
      {petugas && labelValueRow(<StaffIcon />, 'Petugas Input', petugas)}
    </>
  )
}

const haidMonitoring: MonitoringKind<HaidExcuse> = {
  accentColor: toneColours.current,
  isCounted: true,
  staff: {
    title: 'Monitoring Udzur Haid',
    source: {
      name: 'haid',
      path: 'absensi/udzur/haid',
      readRecord: readHaid,
      matches: matchesHaidFilter,
      pageSize: 20,
      pauseMs: 200,
    },
    filters: { statusLabel: 'Status Haid', statusOptions: ['Aktif', 'Selesai'] },
    offlineText: 'Mode Offline — Menampilkan riwayat haid dari cache lokal',
    empty: {
      icon: <WaterDropIcon />,
      title: 'Tidak Ada Catatan Haid',
      message: 'Belum ada catatan haid pada periode ini.',
      noMatch: 'Tidak ditemukan data yang sesuai dengan filter yang dipilih.',
    },
    Card: HaidRecordCard,
  },
  child: {
    title: 'Riwayat Haid',
    heading: 'Daftar Riwayat Haid',
    records: childHaidRecords,
    empty: {
      icon: <WaterDropIcon />,
      title: 'Belum Ada Riwayat Haid',
      message: 'Catatan haid akan tampil di sini.',
    },
    Card: HaidRecordCard,
  },
}

export const MonitoringHaidScreen = () => <MonitoringScreen kind={haidMonitoring} />
