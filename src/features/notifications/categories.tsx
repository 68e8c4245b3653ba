import PermitIcon from '@mui/icons-material/AssignmentReturnedOutlined'
import GuestIcon from '@mui/icons-material/BadgeOutlined'
import HealingIcon from '@mui/icons-material/HealingOutlined'
import PresenceIcon from '@mui/icons-material/HowToRegOutlined'
import PaymentsIcon from '@mui/icons-material/PaymentsOutlined'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import WarningIcon from '@mui/icons-material/WarningAmberOutlined'
import type { ReactNode } from 'react'
import type { NotificationCategory } from '@/core/notifications'

interface CategoryRow {
  readonly category: NotificationCategory
  readonly icon: ReactNode
  readonly colour: string
  readonly title: string
  readonly text: string
}

/** The events that people may switch off, as the settings list them. */
export const categoryRows: readonly CategoryRow[] = [
  {
    category: 'absensi',
    icon: <PresenceIcon />,
    colour: '#10B981',
    title: 'Presensi & Absensi Santri',
    text: 'Presensi berhasil, keterlambatan, atau deteksi sudah absen',
  },
  {
    category: 'izin',
    icon: <PermitIcon />,
    colour: '#3B82F6',
    title: 'Perizinan Santri',
    text: 'Pencatatan izin santri keluar pondok atau izin pulang',
  },
  {
    category: 'udzur',
    icon: <HealingIcon />,
    colour: '#EC4899',
    title: 'Status Udzur Santri',
    text: 'Pengajuan status udzur sakit, haid, atau tugas pesantren',
  },
  {
    category: 'pelanggaran',
    icon: <WarningIcon />,
    colour: '#EF4444',
    title: 'Pelanggaran Kedisiplinan',
    text: 'Pencatatan pelanggaran tata tertib dan poin disiplin santri',
  },
  {
    category: 'patroli',
    icon: <ShieldIcon />,
    colour: '#6366F1',
    title: 'Keamanan & Patroli Satpam',
    text: 'Penyelesaian pos scan checkpoint dan pergantian shift patroli',
  },
  {
    category: 'transaksi',
    icon: <PaymentsIcon />,
    colour: '#0D9488',
    title: 'Kasir & Pembayaran',
    text: 'Penerimaan pembayaran tagihan, SPP, atau transaksi tabungan',
  },
  {
    category: 'bukuTamu',
    icon: <GuestIcon />,
    colour: '#F59E0B',
    title: 'Buku Tamu Pesantren',
    text: 'Pencatatan kunjungan tamu atau wali santri baru',
  },
]
