import CarIcon from '@mui/icons-material/DirectionsCarOutlined'
import WalkIcon from '@mui/icons-material/DirectionsWalk'
import FrontDoorIcon from '@mui/icons-material/DoorFrontOutlined'
import SlidingDoorIcon from '@mui/icons-material/DoorSlidingOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import PlaceIcon from '@mui/icons-material/PlaceOutlined'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import NoteIcon from '@mui/icons-material/StickyNote2Outlined'
import type { ReactNode } from 'react'
import { exitStatuses, homeStatuses, type PermitStatuses } from './statuses'

/** The differences between a leave for a few hours and one to go home. */
export interface PermitKind {
  /** In texts: "Santri Izin Keluar", "izin keluar". */
  readonly word: 'Keluar' | 'Pulang'
  readonly icon: ReactNode
  readonly emptyIcon: ReactNode
  readonly reasonIcon: ReactNode
  readonly statuses: PermitStatuses
  /** How the family reads when the student has to be back. */
  readonly estimatePattern: string
  readonly guardIcon: ReactNode
  readonly sheet: {
    readonly title: string
    readonly reason: string
    readonly guard: string
    readonly guardIcon: ReactNode
  }
}

export const exitPermits: PermitKind = {
  word: 'Keluar',
  icon: <SlidingDoorIcon />,
  emptyIcon: <FrontDoorIcon />,
  reasonIcon: <WalkIcon />,
  statuses: exitStatuses,
  estimatePattern: 'HH:mm WIB',
  guardIcon: <ShieldIcon />,
  sheet: {
    title: 'Detail Izin Keluar (Satpam)',
    reason: 'Tujuan / Alasan',
    guard: 'Petugas Satpam',
    guardIcon: <ShieldIcon />,
  },
}

export const homePermits: PermitKind = {
  word: 'Pulang',
  icon: <CarIcon />,
  emptyIcon: <CarIcon />,
  reasonIcon: <NoteIcon />,
  statuses: homeStatuses,
  estimatePattern: 'dd MMM, HH:mm WIB',
  guardIcon: <PersonIcon />,
  sheet: {
    title: 'Detail Izin Pulang',
    reason: 'Alasan Pulang',
    guard: 'Petugas',
    guardIcon: <PlaceIcon />,
  },
}
