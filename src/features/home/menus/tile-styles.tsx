import AccountBalanceWallet from '@mui/icons-material/AccountBalanceWalletOutlined'
import Analytics from '@mui/icons-material/AnalyticsOutlined'
import Assignment from '@mui/icons-material/AssignmentOutlined'
import AssignmentTurnedIn from '@mui/icons-material/AssignmentTurnedInOutlined'
import AutoStories from '@mui/icons-material/AutoStoriesOutlined'
import Badge from '@mui/icons-material/BadgeOutlined'
import CalendarMonth from '@mui/icons-material/CalendarMonthOutlined'
import CalendarToday from '@mui/icons-material/CalendarTodayOutlined'
import Campaign from '@mui/icons-material/CampaignOutlined'
import CampaignRounded from '@mui/icons-material/CampaignRounded'
import CheckCircle from '@mui/icons-material/CheckCircleOutlineRounded'
import ChecklistRtl from '@mui/icons-material/ChecklistRtlOutlined'
import ChildCare from '@mui/icons-material/ChildCareOutlined'
import Cottage from '@mui/icons-material/CottageOutlined'
import DirectionsRun from '@mui/icons-material/DirectionsRunOutlined'
import ExitToApp from '@mui/icons-material/ExitToAppOutlined'
import FaceRetouching from '@mui/icons-material/FaceRetouchingNaturalRounded'
import FactCheck from '@mui/icons-material/FactCheckOutlined'
import Gavel from '@mui/icons-material/GavelOutlined'
import Groups from '@mui/icons-material/GroupsOutlined'
import GroupsRounded from '@mui/icons-material/GroupsRounded'
import Healing from '@mui/icons-material/HealingOutlined'
import Help from '@mui/icons-material/HelpOutlineOutlined'
import History from '@mui/icons-material/HistoryOutlined'
import ImportContacts from '@mui/icons-material/ImportContactsOutlined'
import LocalHospital from '@mui/icons-material/LocalHospitalOutlined'
import Logout from '@mui/icons-material/LogoutRounded'
import MilitaryTech from '@mui/icons-material/MilitaryTechOutlined'
import MonitorHeart from '@mui/icons-material/MonitorHeartOutlined'
import NotificationsActive from '@mui/icons-material/NotificationsActiveOutlined'
import Payments from '@mui/icons-material/PaymentsOutlined'
import Person from '@mui/icons-material/PersonOutlineRounded'
import PersonSearch from '@mui/icons-material/PersonSearchRounded'
import PointOfSale from '@mui/icons-material/PointOfSaleOutlined'
import QrCodeScanner from '@mui/icons-material/QrCodeScannerOutlined'
import QrCodeScannerRounded from '@mui/icons-material/QrCodeScannerRounded'
import QueryStats from '@mui/icons-material/QueryStatsOutlined'
import ReceiptLong from '@mui/icons-material/ReceiptLongOutlined'
import RecordVoiceOver from '@mui/icons-material/RecordVoiceOverOutlined'
import ReportProblem from '@mui/icons-material/ReportProblemOutlined'
import School from '@mui/icons-material/SchoolOutlined'
import Shield from '@mui/icons-material/ShieldOutlined'
import SwapHoriz from '@mui/icons-material/SwapHorizOutlined'
import VolumeUp from '@mui/icons-material/VolumeUpOutlined'
import WaterDrop from '@mui/icons-material/WaterDropOutlined'
import WorkspacePremium from '@mui/icons-material/WorkspacePremiumOutlined'
import type { ComponentType } from 'react'

export interface MenuTileStyle {
  readonly Icon: ComponentType
  readonly color: string
  /** What the feature is for; shown to a mouse that rests on the tile. */
  readonly subtitle: string
}

const dataSantri = style(Groups, '#286958', 'Info & profil murid')
const absensi = style(ChecklistRtl, '#2E5444', 'Presensi RFID/NFC')
const kegiatan = style(CalendarMonth, '#105647', 'Jadwal kegiatan harian')
const laporan = style(Analytics, '#765A1B', 'Statistik presensi')
const faceId = style(FaceRetouching, '#286958', 'Input biometrik santri')

/** How the tile of each menu looks; where it leads stands in `menuRoutes`. */
const menuTileStyles: Readonly<Record<string, MenuTileStyle>> = {
  profil: style(Person, '#286958', 'Data & pengaturan'),
  portal_santri: style(School, '#286958', 'Portal santri & wali'),
  lapor_pengurus: style(Campaign, '#105647', 'Lapor & pesan WA'),
  absensi_mandiri: style(QrCodeScanner, '#286958', 'Presensi kegiatan santri'),
  hafalan: style(AutoStories, '#105647', "Setoran Al-Qur'an"),
  akademik: style(School, '#0D47A1', 'Nilai & rapor'),
  jadwal_pelajaran: style(CalendarToday, '#0D47A1', 'Jadwal harian'),
  perizinan: style(Badge, '#765A1B', 'Pengajuan izin'),
  kesehatan: style(MonitorHeart, '#BA1A1A', 'Catatan medis'),
  pelanggaran: style(ReportProblem, '#BA1A1A', 'Tata tertib santri'),
  tabungan: style(AccountBalanceWallet, '#286958', 'Tabungan santri'),
  pembayaran: style(ReceiptLong, '#765A1B', 'SPP & syahriah'),
  kasir: style(PointOfSale, '#286958', 'Transaksi merchant'),
  riwayat_transaksi_kasir: style(ReceiptLong, '#E65100', 'Riwayat transaksi kasir'),
  monitoring_anak: style(ChildCare, '#765A1B', 'Info perkembangan anak'),
  izin_anak: style(AssignmentTurnedIn, '#765A1B', 'Ajukan izin anak'),
  laporan_perkembangan: style(Analytics, '#0D47A1', 'Rapor perkembangan'),
  data_siswa: dataSantri,
  data_santri: dataSantri,
  absensi_siswa: absensi,
  absensi_multi_face: style(GroupsRounded, '#0F766E', 'Scan banyak wajah'),
  absensi_santri: absensi,
  jadwal_kegiatan: kegiatan,
  kegiatan,
  laporan_kehadiran: laporan,
  laporan,
  face_id_santri: faceId,
  face_enrollment_santri: faceId,
  profil_santri: style(PersonSearch, '#286958', 'Scan wajah, lihat profil'),
  izin_keluar: style(ExitToApp, '#765A1B', 'Surat izin keluar'),
  izin_pulang: style(Cottage, '#0D47A1', 'Surat izin pulang'),
  boyong: style(Logout, '#9F1239', 'Pengajuan santri boyong'),
  validasi_surat: style(QrCodeScannerRounded, '#0F5132', 'Scan QR surat izin'),
  buku_tamu: style(ImportContacts, '#105647', 'Catatan kunjungan'),
  kunjungan_wali: style(RecordVoiceOver, '#0F5132', 'Scan KTP & panggil santri'),
  riwayat_prestasi: style(MilitaryTech, '#765A1B', 'Prestasi santri'),
  riwayat_pelanggaran: style(Gavel, '#BA1A1A', 'Catatan pelanggaran'),
  riwayat_izin: style(History, '#0D47A1', 'Histori santri izin pulang'),
  riwayat_sakit: style(Healing, '#BA1A1A', 'Histori sakit'),
  riwayat_haid: style(WaterDrop, '#E91E63', "Catatan uzur syar'i"),
  riwayat_izin_keluar: style(DirectionsRun, '#0D47A1', 'Histori santri izin keluar'),
  riwayat_tugas: style(CheckCircle, '#286958', 'Histori santri bertugas'),
  riwayat_absensi: style(FactCheck, '#0D47A1', 'Histori absen kegiatan'),
  tugas_khusus: style(CampaignRounded, '#E65100', 'Event mingguan satpam'),
  absensi_satpam: style(AssignmentTurnedIn, '#2E5444', 'Kehadiran satpam'),
  pos_patroli: style(Shield, '#2E2E2E', 'Pos satpam'),
  jadwal_satpam: style(CalendarMonth, '#286958', 'Shift & penugasan'),
  izin_satpam: style(Badge, '#2E5444', 'Izin tidak masuk'),
  tukar_shift: style(SwapHoriz, '#765A1B', 'Tukar jadwal kerja'),
  kpi_saya: style(WorkspacePremium, '#765A1B', 'KPI Saya'),
  riwayat_kpi: style(QueryStats, '#286958', 'Riwayat KPI'),
  gaji: style(Payments, '#2E5444', 'Informasi gaji & bonus'),
  udzur_haid: style(WaterDrop, '#D81B60', 'Catat Haid Santri'),
  udzur_sakit: style(LocalHospital, '#E53935', 'Catat Sakit Santri'),
  udzur_tugas: style(Assignment, '#FFB300', 'Input Tugas Santri'),
  portal_guru: style(School, '#00796B', 'Portal Guru'),
  pengaturan_suara: style(VolumeUp, '#0F766E', 'TTS & nada presensi'),
  pengaturan_notifikasi: style(NotificationsActive, '#105647', 'Pengaturan nada & push'),
}

const unknown = style(Help, '#9E9E9E', '')

export function menuTileStyle(key: string): MenuTileStyle {
  return (Object.hasOwn(menuTileStyles, key) && menuTileStyles[key]) || unknown
}

function style(Icon: ComponentType, color: string, subtitle: string): MenuTileStyle {
  return { Icon, color, subtitle }
}
