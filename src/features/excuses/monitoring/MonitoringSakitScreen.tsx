import BadgeIcon from '@mui/icons-material/BadgeOutlined'
import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import HealingIcon from '@mui/icons-material/HealingOutlined'
import HospitalIcon from '@mui/icons-material/LocalHospitalOutlined'
import MedicalIcon from '@mui/icons-material/MedicalServicesOutlined'
import RoomIcon from '@mui/icons-material/MeetingRoomOutlined'
import SeverityIcon from '@mui/icons-material/MonitorHeartOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import StaffIcon from '@mui/icons-material/SupportAgentOutlined'
import { kesehatanListOf } from '@/core/portal'
import {
  factsLine,
  fromBundle,
  labelValueRow,
  type MonitoringKind,
  MonitoringScreen,
  noteLine,
  subjectLine,
  toneColours,
} from '@/ui/monitoring'
import { ColorTag } from '@/ui/pieces'
import { ExcuseCard, sheetNote } from './ExcuseCard'
import { matchesSakitFilter, readSakit, type SakitExcuse, sakitPeriod, shortSakitPeriod } from './sakit'

const statusOf = (isActive: boolean, label: string) =>
  isActive ? ({ label, tone: 'bad' } as const) : ({ label: 'Selesai', tone: 'good' } as const)

const sheetOf = (record: SakitExcuse) => ({
  title: 'Detail Catatan Medis',
  status: statusOf(record.isActive, 'Aktif Sakit').label,
  rows: <SakitDetails record={record} />,
})

function SakitStaffCard({ record }: { record: SakitExcuse }) {
  const { name, nis, kamar, asrama, isActive, jenisSakit, tingkatKeparahan, catatan } = record
  const place = [kamar, asrama && `(${asrama})`].filter(Boolean).join(' ')
  return (
    <ExcuseCard
      isActive={isActive}
      status={statusOf(isActive, 'Aktif')}
      icon={<MedicalIcon />}
      title={name || '-'}
      text={factsLine(`NIS: ${nis || '-'}`, place)}
      sheet={sheetOf(record)}
    >
      {subjectLine(
        <HealingIcon />,
        jenisSakit || 'Sakit',
        tingkatKeparahan && <ColorTag label={tingkatKeparahan} color={toneColours.notice} />,
      )}
      {labelValueRow(<CalendarIcon />, 'Periode', shortSakitPeriod(record))}
      {catatan && noteLine('Catatan', catatan)}
    </ExcuseCard>
  )
}

function SakitChildCard({ record }: { record: SakitExcuse }) {
  const { isActive, jenisSakit, catatan, petugas } = record
  return (
    <ExcuseCard
      isActive={isActive}
      status={statusOf(isActive, 'Aktif Sakit')}
      title={jenisSakit || 'Sakit'}
      sheet={sheetOf(record)}
    >
      {careRows(record)}
      {labelValueRow(<CalendarIcon />, 'Periode Sakit', sakitPeriod(record, 'dd MMM yyyy'))}
      {catatan && noteLine('Catatan Medis', catatan)}
      {petugas && labelValueRow(<StaffIcon />, 'Petugas Poskestren', petugas)}
    </ExcuseCard>
  )
}

const careRows = ({ tingkatKeparahan, tipeRawat }: SakitExcuse) => (
  <>
    {labelValueRow(<SeverityIcon />, 'Tingkat Keparahan', tingkatKeparahan || '-')}
    {labelValueRow(<HospitalIcon />, 'Tipe Rawat', tipeRawat || '-')}
  </>
)

function SakitDetails({ record }: { record: SakitExcuse }) {
  const { name, nis, kamar, asrama, jenisSakit, catatan, petugas } = record
  return (
    <>
      {name && labelValueRow(<PersonIcon />, 'Nama Santri', name)}
      {nis && labelValueRow(<BadgeIcon />, 'NIS', nis)}
      {(kamar || asrama) &&
        labelValueRow(<RoomIcon />, 'Kamar / Asrama', `${kamar || '-'} / ${asrama || '-'}`)}
      {labelValueRow(<HealingIcon />, 'Keluhan / Sakit', jenisSakit || '-')}
      {careRows(record)}
      {labelValueRow(<CalendarIcon />, 'Periode', sakitPeriod(record, 'dd MMMM yyyy'))}
      {catatan && sheetNote('Catatan Medis', catatan)}
      {petugas && labelValueRow(<StaffIcon />, 'Petugas Poskestren', petugas)}
    </>
  )
}

const sakitMonitoring: MonitoringKind<SakitExcuse> = {
  accentColor: toneColours.bad,
  isCounted: true,
  staff: {
    title: 'Monitoring Sakit Santri',
    source: {
      name: 'sakit',
      path: 'absensi/udzur/sakit',
      readRecord: readSakit,
      matches: matchesSakitFilter,
      pageSize: 20,
    },
    filters: { statusLabel: 'Status Sakit', statusOptions: ['Aktif', 'Selesai'] },
    offlineText: 'Mode Offline — Menampilkan riwayat sakit dari cache lokal',
    empty: {
      icon: <HealingIcon />,
      title: 'Tidak Ada Catatan Sakit',
      message: 'Belum ada santri yang tercatat sakit pada periode ini.',
      noMatch: 'Tidak ditemukan data yang sesuai dengan filter yang dipilih.',
    },
    Card: SakitStaffCard,
  },
  child: {
    title: 'Riwayat Sakit',
    heading: 'Daftar Catatan Sakit',
    records: fromBundle(bundle => kesehatanListOf(bundle).map(readSakit)),
    empty: {
      icon: <HealingIcon />,
      title: 'Belum Ada Riwayat Sakit',
      message: 'Alhamdulillah, santri dalam keadaan sehat.',
    },
    Card: SakitChildCard,
  },
}

export const MonitoringSakitScreen = () => <MonitoringScreen kind={sakitMonitoring} />
