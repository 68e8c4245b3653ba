import AccessTimeIcon from '@mui/icons-material/AccessTimeFilled'
import CancelIcon from '@mui/icons-material/Cancel'
import CheckCircleIcon from '@mui/icons-material/CheckCircle'
import InfoIcon from '@mui/icons-material/Info'
import type { ReactNode } from 'react'
import type { ResultTitle } from './results'

/** Dark enough for white text, and told apart from across a room. */
export const messageColours = { good: '#12704A', notice: '#A85B00', bad: '#B3261E' }

interface ResultLook {
  /** For the student at the desk. */
  readonly heading: string
  /** On the card of the last result. */
  readonly label: string
  readonly icon: ReactNode
  readonly colour: string
}

const refused = (heading: string, label = `✗ ${heading}`): ResultLook => ({
  heading,
  label,
  icon: <CancelIcon />,
  colour: messageColours.bad,
})

export const resultLooks: Readonly<Record<ResultTitle, ResultLook>> = {
  Hadir: {
    heading: 'ABSENSI BERHASIL',
    label: '✓ HADIR',
    icon: <CheckCircleIcon />,
    colour: messageColours.good,
  },
  Terlambat: {
    heading: 'ANDA TERLAMBAT',
    label: '⏱ TERLAMBAT',
    icon: <AccessTimeIcon />,
    colour: messageColours.notice,
  },
  'Sudah Absen': {
    heading: 'SUDAH ABSEN',
    label: '⚠ SUDAH ABSEN',
    icon: <InfoIcon />,
    colour: messageColours.notice,
  },
  'Belum Dibuka': refused('BELUM DIBUKA'),
  'Waktu Habis': refused('WAKTU HABIS'),
  Error: refused('KARTU TIDAK TERDAFTAR', '✗ TIDAK DIKENAL'),
  'Gagal Disimpan': refused('GAGAL DISIMPAN'),
}
