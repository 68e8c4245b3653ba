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
  hoursAgo: number,
  type: string,
  title: string,
  body: string,
  data: Record<string, string> | null,
][] = [
  ['satpam', 3, 'SCHEDULE', 'Jadwal Piket Baru', 'Jadwal piket Anda untuk bulan ini telah terbit.', null],
  ['satpam', 6, 'SPECIAL_TASK', 'Tugas Khusus', 'Anda bertugas pada Pengajian Akbar.', null],
  [
    'satpam',
    9,
    'PAYROLL',
    'Slip Gaji Terbit',
    'Slip gaji bulan lalu sudah dapat dilihat.',
    { route: '/gaji' },
  ],
  [
    'satpam2',
    2,
    'SCHEDULE',
    'Permintaan Tukar Shift',
    'Slamet Riyadi meminta tukar shift.',
    { swapRequestId: 'tukar-1' },
  ],
  [
    'pengurus',
    0.75,
    'EXIT_PERMIT',
    'Santri Izin Keluar',
    'Seorang santri keluar untuk membeli kebutuhan sekolah.',
    null,
  ],
  [
    'admin',
    0.75,
    'EXIT_PERMIT',
    'Santri Izin Keluar',
    'Seorang santri keluar untuk membeli kebutuhan sekolah.',
    null,
  ],
  ['guru', 21, 'INFO', 'Rapat Guru', 'Rapat guru diadakan hari Sabtu pukul 13.00 di aula.', null],
  ['wali', 70, 'EXIT_PERMIT', 'Ahmad Fauzan Kembali', 'Ahmad Fauzan telah kembali ke pondok.', null],
  [
    'wali',
    27,
    'INFO',
    'Tagihan Bulan Ini',
    'Tagihan SPP bulan ini sudah tersedia.',
    { route: '/pembayaran' },
  ],
]

export const createNotifications = (now: Date): Notification[] =>
  letters.map(([to, hoursAgo, type, title, body, data], index) => ({
    id: `notifikasi-${index + 1}`,
    userId: `user-${to}`,
    title,
    body,
    type,
    data,
    isRead: false,
    sentAt: new Date(now.getTime() - hoursAgo * hour).toISOString(),
    changedAt: now,
  }))
