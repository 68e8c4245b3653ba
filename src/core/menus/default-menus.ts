/** A menu as it travels: key, label, position, and the roles that see it, joined by commas. */
export interface MobileMenu {
  key: string
  label: string
  orderIndex: number
  visibleRoles: string
  isActive: boolean
}

/** What a device shows until the school has sent its own menus. */
export const defaultMobileMenus: readonly MobileMenu[] = [
  menu(
    'profil',
    'Profil Saya',
    0,
    'admin,pengurus,pengurus_asrama,role-pengurus-asrama,santri,siswa,wali_santri,wali_siswa,satpam,kasir',
  ),
  menu('hafalan', 'Hafalan', 2, 'santri,siswa,pengurus,admin'),
  menu('akademik', 'Akademik', 3, 'santri,siswa,pengurus,admin'),
  menu('jadwal_pelajaran', 'Jadwal Pelajaran', 4, 'santri,siswa,pengurus'),
  menu('perizinan', 'Perizinan', 5, 'santri,siswa,pengurus,admin'),
  menu('kesehatan', 'Kesehatan', 6, 'santri,siswa,pengurus,admin'),
  menu('pelanggaran', 'Pelanggaran', 7, 'santri,siswa,pengurus,admin,satpam'),
  menu('tabungan', 'Tabungan', 8, 'santri,siswa,wali_santri,wali_siswa,admin'),
  menu('pembayaran', 'Pembayaran', 9, 'santri,siswa,wali_santri,wali_siswa,admin'),
  menu('monitoring_anak', 'Info Anak', 10, 'wali_santri,wali_siswa,santri,siswa'),
  menu('izin_anak', 'Izin Anak', 11, 'wali_santri,wali_siswa,admin'),
  menu('laporan_perkembangan', 'Perkembangan', 12, 'wali_santri,wali_siswa,pengurus,admin'),
  menu('data_siswa', 'Data Murid', 13, 'pengurus,admin'),
  menu('absensi_siswa', 'Absensi Kegiatan', 14, 'pengurus,pengurus_asrama,role-pengurus-asrama,admin,satpam'),
  menu(
    'absensi_multi_face',
    'Absensi Multi-Face',
    14.1,
    'pengurus,pengurus_asrama,role-pengurus-asrama,admin,satpam',
  ),
  menu('jadwal_kegiatan', 'Jadwal Kegiatan', 14, 'pengurus,admin'),
  menu(
    'face_id_santri',
    'Face ID Santri',
    14,
    'admin,super_admin,superadmin,role-superadmin,pengurus_asrama,role-pengurus-asrama',
  ),
  menu('izin_keluar', 'Izin Keluar', 15, 'pengurus,admin,satpam'),
  menu('izin_pulang', 'Izin Pulang', 16, 'pengurus,admin'),
  menu('buku_tamu', 'Buku Tamu', 17, 'pengurus,admin,satpam'),
  menu('validasi_surat', 'Validasi Surat', 17, 'satpam,admin,pengurus'),
  menu('laporan_kehadiran', 'Laporan Kehadiran', 17, 'pengurus,admin'),
  menu('gaji', 'Gaji', 33, 'satpam'),
  menu('udzur_haid', 'Udzur Haid', 34, 'pengurus,admin'),
  menu('udzur_sakit', 'Udzur Sakit', 35, 'pengurus,admin'),
  menu('udzur_tugas', 'Udzur Tugas', 36, 'pengurus,admin'),
  menu('portal_guru', 'Portal Guru', 39, 'admin,pengurus,guru'),
  menu('riwayat_prestasi', 'Riwayat Prestasi', 18, 'santri,siswa,wali_santri,wali_siswa,pengurus,admin'),
  menu('riwayat_absensi', 'Riwayat Absen Kegiatan', 18, 'pengurus,admin'),
  menu(
    'riwayat_pelanggaran',
    'Riwayat Pelanggaran',
    19,
    'santri,siswa,wali_santri,wali_siswa,pengurus,admin',
  ),
  menu('riwayat_izin', 'Santri Izin Pulang', 20, 'santri,siswa,wali_santri,wali_siswa,pengurus,admin'),
  menu('riwayat_sakit', 'Riwayat Sakit', 21, 'santri,siswa,wali_santri,wali_siswa,pengurus,admin'),
  menu('riwayat_haid', 'Riwayat Haid', 22, 'santri,siswa,pengurus,admin'),
  menu(
    'riwayat_izin_keluar',
    'Santri Izin Keluar',
    23,
    'santri,siswa,wali_santri,wali_siswa,pengurus,admin,satpam',
  ),
  menu(
    'riwayat_tugas',
    'Riwayat Santri Bertugas',
    25,
    'santri,siswa,wali_santri,wali_siswa,pengurus,admin,satpam',
  ),
  menu('tugas_khusus', 'Tugas Mingguan', 25, 'satpam,admin'),
  menu('absensi_satpam', 'Absensi Satpam', 26, 'satpam,admin'),
  menu('pos_patroli', 'Pos Patroli', 27, 'satpam,admin'),
  menu('jadwal_satpam', 'Jadwal Satpam', 28, 'satpam,admin'),
  menu('izin_satpam', 'Izin Satpam', 29, 'satpam,admin'),
  menu('tukar_shift', 'Tukar Shift', 30, 'satpam,admin'),
  menu('kpi_saya', 'KPI Saya', 31, 'satpam,admin'),
  menu('riwayat_kpi', 'Riwayat KPI', 32, 'satpam,admin'),
  menu('kasir', 'Kasir', 37, 'admin,pengurus,kasir'),
  menu('riwayat_transaksi_kasir', 'Riwayat Transaksi', 38, 'admin,pengurus,kasir'),
]

function menu(key: string, label: string, orderIndex: number, visibleRoles: string): MobileMenu {
  return { key, label, orderIndex, visibleRoles, isActive: true }
}
