import { hour } from '../time'

export interface Notification {
  id: string
  userId: string
  title: string
  body: string
  type: string
  data: Record<string, string> | null
  isRead: boolean
  sentAt: string
  changedAt: Date
}

const letters: [
  to: string,
  type: string,
  title: string,
  body: string,
  data: Record<string, string> | null,
][] = [
  ['satpam', 'SCHEDULE', 'Jadwal Piket Baru', 'Jadwal piket Anda untuk bulan ini telah terbit.', null],
  ['satpam', 'SPECIAL_TASK', 'Tugas Khusus', 'Anda bertugas pada Pengajian Akbar.', null],
  ['satpam', 'PAYROLL', 'Slip Gaji Terbit', 'Slip gaji bulan lalu sudah dapat dilihat.', { route: '/gaji' }],
  [
    'satpam2',
    'SCHEDULE',
    'Permintaan Tukar Shift',
    'Slamet Riyadi meminta tukar shift.',
    { swapRequestId: 'tukar-1' },
  ],
  [
    'pengurus',
    'EXIT_PERMIT',
    'Santri Izin Keluar',
    'Seorang santri keluar untuk membeli kebutuhan sekolah.',
    null,
  ],
  [
    'admin',
    'EXIT_PERMIT',
    'Santri Izin Keluar',
    'Seorang santri keluar untuk membeli kebutuhan sekolah.',
    null,
  ],
  ['guru', 'INFO', 'Rapat Guru', 'Rapat guru diadakan hari Sabtu pukul 13.00 di aula.', null],
  ['wali', 'EXIT_PERMIT', 'Ahmad Fauzan Kembali', 'Ahmad Fauzan telah kembali ke pondok.', null],
  ['wali', 'INFO', 'Tagihan Bulan Ini', 'Tagihan SPP bulan ini sudah tersedia.', { route: '/pembayaran' }],
]

export const createNotifications = (now: Date): Notification[] =>
  letters.map(([to, type, title, body, data], index) => ({
    id: `notifikasi-${index + 1}`,
    userId: `user-${to}`,
    title,
    body,
    type,
    data,
    isRead: false,
    sentAt: new Date(now.getTime() - (index + 1) * 3 * hour).toISOString(),
    changedAt: now,
  }))
