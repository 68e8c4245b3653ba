import AccessTimeIcon from '@mui/icons-material/AccessTimeFilled'
import CheckCircleIcon from '@mui/icons-material/CheckCircle'
import InfoIcon from '@mui/icons-material/Info'
import WarningIcon from '@mui/icons-material/WarningRounded'
import type { ReactNode } from 'react'

interface StatusLook {
  readonly colour: string
  readonly icon: ReactNode
}

const looks: Readonly<Record<string, StatusLook>> = {
  Hadir: { colour: '#10B981', icon: <CheckCircleIcon /> },
  Terlambat: { colour: '#F59E0B', icon: <AccessTimeIcon /> },
  'Sudah Absen': { colour: '#38BDF8', icon: <InfoIcon /> },
}

/** Any other status is a warning. */
export const lookOf = (status: string): StatusLook =>
  looks[status] ?? { colour: '#EF4444', icon: <WarningIcon /> }
