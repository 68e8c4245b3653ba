import type { ReactNode } from 'react'
import {
  ActivityPickerScreen,
  ActivityScheduleScreen,
  AttendanceHistoryScreen,
  AttendanceScanScreen,
  MultiFaceAbsensiScreen,
  SoundSettingsScreen,
} from '@/features/attendance'
import { KasirPosScreen, RiwayatTransaksiKasirScreen } from '@/features/cashier'
import {
  LaporPengurusScreen,
  MonitoringPelanggaranScreen,
  MonitoringPrestasiScreen,
  PelanggaranScreen,
} from '@/features/discipline'
import { GuardDutyScreen, SpecialTaskScreen } from '@/features/duty'
import { InformasiGajiScreen, KpiSayaScreen, RiwayatKpiScreen } from '@/features/earnings'
import { FaceEnrollmentScreen } from '@/features/enrolment'
import {
  MonitoringHaidScreen,
  MonitoringSakitScreen,
  MonitoringTugasScreen,
  UdzurHaidScreen,
  UdzurSakitScreen,
  UdzurTugasScreen,
} from '@/features/excuses'
import { TabunganScreen, TagihanPembayaranScreen } from '@/features/finance'
import { BukuTamuScreen } from '@/features/guests'
import { ActivityLogScreen, DashboardScreen } from '@/features/home'
import { NotificationSettingsScreen } from '@/features/notifications'
import {
  IzinKeluarScreen,
  MonitoringIzinKeluarScreen,
  MonitoringIzinPulangScreen,
  ValidasiSuratScreen,
} from '@/features/permits'
import { InfoSantriScreen, LaporanAkademikScreen, PortalSantriScreen } from '@/features/portal'
import { DataSaverSettingsScreen, ProfileScreen } from '@/features/profile'
import { ShiftSwapScreen } from '@/features/shifts'
import { AktivasiScreen, LoginScreen } from '@/features/sign-in'
import { DataSantriScreen, FaceProfileScanScreen } from '@/features/students'
import { KunjunganWaliScreen } from '@/features/visitors'
import { SantriBoyongScreen } from '@/features/withdrawal'
import type { PageLocation } from '@/ui/pages'
import { PerSession } from '@/ui/per-session'

interface Route {
  readonly path: string
  /** The menu that a person must see to open it; without one it is open to all who are signed in. */
  readonly menuKey?: string
  /** Covers the bottom navigation. */
  readonly fullScreen?: boolean
  readonly screen: (query: URLSearchParams) => ReactNode
}

/** Every address of the application. Nothing in an address but its query reaches a screen. */
const routes: readonly Route[] = [
  { path: '/login', fullScreen: true, screen: () => <LoginScreen /> },
  { path: '/aktivasi', fullScreen: true, screen: () => <AktivasiScreen /> },

  { path: '/', screen: () => <DashboardScreen /> },
  { path: '/activity', menuKey: 'pos_patroli', screen: () => <ActivityLogScreen /> },
  { path: '/profile', screen: () => <ProfileScreen /> },
  {
    path: '/pengaturan-notifikasi',
    menuKey: 'pengaturan_notifikasi',
    screen: () => <NotificationSettingsScreen />,
  },

  { path: '/absensi', menuKey: 'absensi_siswa', screen: () => <ActivityPickerScreen /> },
  {
    path: '/absensi/scan',
    menuKey: 'absensi_siswa',
    screen: query => <AttendanceScanScreen kegiatanId={query.get('kegiatanId') ?? ''} />,
  },
  {
    path: '/absensi/riwayat',
    menuKey: 'riwayat_absensi',
    screen: query => <AttendanceHistoryScreen kegiatanId={query.get('kegiatanId')} />,
  },
  {
    path: '/absensi/pengaturan-suara',
    menuKey: 'pengaturan_suara',
    screen: () => <SoundSettingsScreen />,
  },
  { path: '/absensi/hemat-kuota', screen: () => <DataSaverSettingsScreen /> },
  {
    path: '/absensi/face-enrollment',
    menuKey: 'face_id_santri',
    screen: () => <FaceEnrollmentScreen />,
  },
  {
    path: '/absensi/multi-face',
    menuKey: 'absensi_multi_face',
    fullScreen: true,
    screen: () => <MultiFaceAbsensiScreen />,
  },
  { path: '/kegiatan', menuKey: 'jadwal_kegiatan', screen: () => <ActivityScheduleScreen /> },

  { path: '/data-santri', menuKey: 'data_siswa', screen: () => <DataSantriScreen /> },
  { path: '/info-anak', menuKey: 'monitoring_anak', screen: () => <InfoSantriScreen /> },
  {
    path: '/profil-santri',
    menuKey: 'profil_santri',
    fullScreen: true,
    screen: () => <FaceProfileScanScreen />,
  },
  {
    path: '/portal-santri',
    fullScreen: true,
    screen: query => <PortalSantriScreen bagian={query.get('bagian')} />,
  },
  { path: '/laporan', menuKey: 'laporan_kehadiran', screen: () => <LaporanAkademikScreen /> },

  { path: '/udzur/haid', menuKey: 'udzur_haid', screen: () => <UdzurHaidScreen /> },
  { path: '/udzur/sakit', menuKey: 'udzur_sakit', screen: () => <UdzurSakitScreen /> },
  { path: '/udzur/tugas', menuKey: 'udzur_tugas', screen: () => <UdzurTugasScreen /> },
  { path: '/riwayat_sakit', menuKey: 'riwayat_sakit', screen: () => <MonitoringSakitScreen /> },
  { path: '/udzur/riwayat-sakit', menuKey: 'riwayat_sakit', screen: () => <MonitoringSakitScreen /> },
  { path: '/riwayat_haid', menuKey: 'riwayat_haid', screen: () => <MonitoringHaidScreen /> },
  { path: '/udzur/riwayat-haid', menuKey: 'riwayat_haid', screen: () => <MonitoringHaidScreen /> },
  { path: '/riwayat_tugas', menuKey: 'riwayat_tugas', screen: () => <MonitoringTugasScreen /> },

  { path: '/izin-keluar', menuKey: 'izin_keluar', fullScreen: true, screen: () => <IzinKeluarScreen /> },
  { path: '/riwayat_izin', menuKey: 'riwayat_izin', screen: () => <MonitoringIzinPulangScreen /> },
  ...['/riwayat_izin_keluar', '/izin/riwayat-keluar', '/izin/riwayat'].map(path => ({
    path,
    menuKey: 'riwayat_izin_keluar',
    screen: () => <MonitoringIzinKeluarScreen />,
  })),
  { path: '/boyong', menuKey: 'boyong', fullScreen: true, screen: () => <SantriBoyongScreen /> },
  {
    path: '/validasi-surat',
    menuKey: 'validasi_surat',
    fullScreen: true,
    screen: () => <ValidasiSuratScreen />,
  },

  { path: '/pelanggaran', menuKey: 'pelanggaran', fullScreen: true, screen: () => <PelanggaranScreen /> },
  {
    path: '/riwayat_pelanggaran',
    menuKey: 'riwayat_pelanggaran',
    screen: () => <MonitoringPelanggaranScreen />,
  },
  { path: '/riwayat_prestasi', menuKey: 'riwayat_prestasi', screen: () => <MonitoringPrestasiScreen /> },
  { path: '/lapor-pengurus', screen: () => <LaporPengurusScreen /> },

  { path: '/buku-tamu', menuKey: 'buku_tamu', fullScreen: true, screen: () => <BukuTamuScreen /> },
  {
    path: '/kunjungan-wali',
    menuKey: 'kunjungan_wali',
    fullScreen: true,
    screen: () => <KunjunganWaliScreen />,
  },

  { path: '/kasir', menuKey: 'kasir', screen: () => <KasirPosScreen /> },
  {
    path: '/kasir/riwayat',
    menuKey: 'riwayat_transaksi_kasir',
    screen: () => <RiwayatTransaksiKasirScreen />,
  },
  { path: '/riwayat_transaksi_kasir', screen: () => <RiwayatTransaksiKasirScreen /> },
  { path: '/tabungan', menuKey: 'tabungan', screen: () => <TabunganScreen /> },
  { path: '/pembayaran', menuKey: 'pembayaran', screen: () => <TagihanPembayaranScreen /> },

  {
    path: '/scan',
    menuKey: 'pos_patroli',
    fullScreen: true,
    screen: query => <GuardDutyScreen target={Object.fromEntries(query)} />,
  },
  {
    path: '/izin',
    menuKey: 'izin_satpam',
    screen: query => <ShiftSwapScreen initialTab={Number(query.get('tab')) === 1 ? 'swap' : 'leave'} />,
  },
  { path: '/tugas_khusus', menuKey: 'tugas_khusus', screen: () => <SpecialTaskScreen /> },
  { path: '/kpi_saya', menuKey: 'kpi_saya', screen: () => <KpiSayaScreen /> },
  { path: '/riwayat_kpi', menuKey: 'riwayat_kpi', screen: () => <RiwayatKpiScreen /> },
  { path: '/gaji', menuKey: 'gaji', screen: () => <InformasiGajiScreen /> },
]

const byPath = new Map(routes.map(route => [route.path, route]))

/** The menus that open a page. */
export const menuKeys: readonly string[] = [...new Set(routes.flatMap(({ menuKey }) => menuKey ?? []))]

export const menuKeyOf = (path: string): string | null => byPath.get(path)?.menuKey ?? null

export const hasPage = (path: string): boolean => byPath.has(path)

/** These pages do not begin anew with a session: they are open while it begins, or follow it by themselves. */
const acrossSessions = ['/login', '/aktivasi', '/']

export function buildRoute({ path, query }: PageLocation): { inShell: boolean; content: ReactNode } | null {
  const route = byPath.get(path)
  if (!route) return null
  const screen = route.screen(query)
  const content = acrossSessions.includes(path) ? screen : <PerSession>{screen}</PerSession>
  return { inShell: !route.fullScreen, content }
}
