import { defaultMobileMenus, type MobileMenu } from '@/core/menus'

/** Menus that a device doesn't know until the school sends them. */
const further: [key: string, label: string, orderIndex: number, visibleRoles: string][] = [
  ['portal_santri', 'Portal Santri', 1, 'santri,siswa,wali_santri,wali_siswa'],
  ['lapor_pengurus', 'Lapor Pengurus', 12, 'santri,siswa,wali_santri,wali_siswa,satpam,guru,pengurus,admin'],
  ['profil_santri', 'Profil Santri', 13, 'pengurus,pengurus_asrama,role-pengurus-asrama,guru,admin'],
  ['kunjungan_wali', 'Kunjungan Wali', 17, 'satpam,pengurus,admin'],
  ['pengaturan_suara', 'Pengaturan Suara', 40, 'pengurus,pengurus_asrama,guru,ubudiyah,satpam,admin'],
  [
    'pengaturan_notifikasi',
    'Pengaturan Notifikasi',
    41,
    'pengurus,pengurus_asrama,guru,ubudiyah,satpam,kasir,santri,siswa,wali_santri,wali_siswa,admin',
  ],
]

/** Menus that teachers have here as well. */
const ofTeachers = [
  'absensi_siswa',
  'riwayat_absensi',
  'riwayat_izin',
  'riwayat_izin_keluar',
  'riwayat_sakit',
  'riwayat_haid',
  'riwayat_tugas',
  'riwayat_pelanggaran',
  'riwayat_prestasi',
]

const menus: MobileMenu[] = [
  ...defaultMobileMenus.map(menu =>
    ofTeachers.includes(menu.key) ? { ...menu, visibleRoles: `${menu.visibleRoles},guru,ubudiyah` } : menu,
  ),
  ...further.map(([key, label, orderIndex, visibleRoles]) => ({
    key,
    label,
    orderIndex,
    visibleRoles,
    isActive: true,
  })),
]

export const menusFor = (role: string) =>
  menus.filter(menu => role === 'super_admin' || menu.visibleRoles.split(',').includes(role))
