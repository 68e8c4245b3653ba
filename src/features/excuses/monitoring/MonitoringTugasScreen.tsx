import DutyIcon from '@mui/icons-material/AssignmentIndOutlined'
import AssignmentIcon from '@mui/icons-material/AssignmentOutlined'
import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import PlaceIcon from '@mui/icons-material/PlaceOutlined'
import NoteIcon from '@mui/icons-material/StickyNote2Outlined'
import StaffIcon from '@mui/icons-material/SupportAgentOutlined'
import { tugasListOf } from '@/core/portal'
import {
  factsLine,
  fromBundle,
  labelValueRow,
  type MonitoringKind,
  MonitoringScreen,
  noteLine,
  studentRows,
  subjectLine,
  toneColours,
} from '@/ui/monitoring'
import { ExcuseCard } from './ExcuseCard'
import { matchesTugasFilter, readTugas, type TugasExcuse, tugasPeriod } from './tugas'

const dutyOf = ({ jenisTugas }: TugasExcuse) => jenisTugas || 'Udzur Tugas'

const standOf = (record: TugasExcuse) => ({
  isActive: record.isActive,
  status: record.isActive
    ? ({ label: 'Sedang Tugas', tone: 'notice' } as const)
    : ({ label: 'Selesai', tone: 'good' } as const),
  sheet: { title: 'Detail Tugas Santri', rows: <TugasDetails record={record} /> },
})

function TugasStaffCard({ record }: { record: TugasExcuse }) {
  const { name, nis, kelas, kamar } = record
  return (
    <ExcuseCard
      {...standOf(record)}
      icon={<DutyIcon />}
      title={name || '-'}
      text={factsLine(`NIS: ${nis || '-'}`, kelas && `Kelas ${kelas}`, kamar)}
    >
      {subjectLine(<AssignmentIcon />, dutyOf(record))}
      {dutyRows(record, 'Waktu')}
    </ExcuseCard>
  )
}

function TugasChildCard({ record }: { record: TugasExcuse }) {
  return (
    <ExcuseCard {...standOf(record)} title={dutyOf(record)}>
      {dutyRows(record, 'Periode')}
      {record.catatan && noteLine('Catatan', record.catatan)}
    </ExcuseCard>
  )
}

const dutyRows = (record: TugasExcuse, time: string) => (
  <>
    {labelValueRow(<PlaceIcon />, 'Lokasi', record.lokasi || '-')}
    {labelValueRow(<PersonIcon />, 'PJ', record.penanggungJawab || '-')}
    {labelValueRow(<CalendarIcon />, time, tugasPeriod(record))}
  </>
)

function TugasDetails({ record }: { record: TugasExcuse }) {
  const { lokasi, penanggungJawab, catatan, petugas } = record
  return (
    <>
      {studentRows(record)}
      {labelValueRow(<AssignmentIcon />, 'Jenis Tugas', dutyOf(record))}
      {labelValueRow(<PlaceIcon />, 'Lokasi', lokasi || '-')}
      {labelValueRow(<PersonIcon />, 'Penanggung Jawab', penanggungJawab || '-')}
      {labelValueRow(<CalendarIcon />, 'Periode Tugas', tugasPeriod(record))}
      {catatan && labelValueRow(<NoteIcon />, 'Catatan', catatan)}
      {petugas && labelValueRow(<StaffIcon />, 'Petugas Input', petugas)}
    </>
  )
}

const tugasMonitoring: MonitoringKind<TugasExcuse> = {
  accentColor: toneColours.notice,
  isCounted: true,
  switchLabels: {
    staff: 'Ganti ke Mode Personal (Anak)',
    child: 'Ganti ke Mode Monitoring (Semua Santri)',
  },
  staff: {
    title: 'Riwayat Santri Bertugas',
    source: {
      name: 'tugas',
      path: 'absensi/udzur/tugas',
      readRecord: readTugas,
      matches: matchesTugasFilter,
      pageSize: 20,
    },
    filters: { statusLabel: 'Status Tugas', statusOptions: ['Sedang Tugas', 'Selesai'] },
    offlineText: 'Mode Offline — Menampilkan data tugas dari cache',
    empty: {
      icon: <AssignmentIcon />,
      title: 'Tidak Ada Data Tugas Santri',
      message: 'Tidak ada catatan tugas santri pada periode ini.',
      noMatch: 'Tidak ditemukan tugas yang cocok dengan filter yang dipilih.',
    },
    Card: TugasStaffCard,
  },
  child: {
    title: 'Riwayat Santri Bertugas',
    heading: 'Daftar Catatan Tugas',
    // `tugasListOf` has already decided which duties still go on, so their status texts are ignored.
    records: fromBundle(bundle => tugasListOf(bundle).map(row => readTugas({ ...row, status: null }))),
    empty: {
      icon: <AssignmentIcon />,
      title: 'Belum Ada Catatan Tugas',
      message: 'Tidak ada catatan tugas santri.',
    },
    Card: TugasChildCard,
  },
}

export const MonitoringTugasScreen = () => <MonitoringScreen kind={tugasMonitoring} />
