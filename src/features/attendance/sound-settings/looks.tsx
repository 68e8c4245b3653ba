import CancelIcon from '@mui/icons-material/CancelOutlined'
import CheckCircleIcon from '@mui/icons-material/CheckCircleOutlined'
import BellIcon from '@mui/icons-material/NotificationsActiveOutlined'
import type { ReactNode } from 'react'
import type { SoundKind } from '@/core/sounds'

export interface KindLook {
  readonly kind: SoundKind
  readonly title: string
  readonly description: string
  readonly pickerTitle: string
  readonly icon: ReactNode
  readonly accent: string
}

export const kindLooks: readonly KindLook[] = [
  {
    kind: 'success',
    title: 'Suara Absensi Sukses',
    description: 'Diputar saat santri berhasil dicatat hadir/terlambat.',
    pickerTitle: 'Pilih Suara Sukses',
    icon: <CheckCircleIcon />,
    accent: '#1B7F45',
  },
  {
    kind: 'error',
    title: 'Suara Absensi Gagal',
    description: 'Diputar saat kartu tidak terdaftar / wajah tidak cocok.',
    pickerTitle: 'Pilih Suara Gagal',
    icon: <CancelIcon />,
    accent: '#C62828',
  },
  {
    kind: 'already_scanned',
    title: 'Suara Sudah Absen',
    description: 'Diputar saat santri memindai ulang di kegiatan yang sama.',
    pickerTitle: 'Pilih Suara Sudah Absen',
    icon: <BellIcon />,
    accent: '#9A6200',
  },
]
