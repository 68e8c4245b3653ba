import WalletIcon from '@mui/icons-material/AccountBalanceWalletOutlined'
import TaskIcon from '@mui/icons-material/AssignmentTurnedInOutlined'
import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined'
import ExitIcon from '@mui/icons-material/DirectionsRunOutlined'
import BusyIcon from '@mui/icons-material/EventBusyOutlined'
import BellIcon from '@mui/icons-material/NotificationsActiveOutlined'
import type { ReactNode } from 'react'

interface Look {
  readonly icon: ReactNode
  readonly colour: string
}

const looks: Readonly<Record<string, Look>> = {
  SCHEDULE: { icon: <CalendarIcon />, colour: '#765A1B' },
  LEAVE_STATUS: { icon: <BusyIcon />, colour: 'var(--error)' },
  SPECIAL_TASK: { icon: <TaskIcon />, colour: 'var(--brand)' },
  PAYROLL: { icon: <WalletIcon />, colour: '#0D47A1' },
  EXIT_PERMIT: { icon: <ExitIcon />, colour: 'var(--error)' },
}
const otherwise: Look = { icon: <BellIcon />, colour: 'var(--brand)' }

export const lookOf = (type: string): Look => looks[type.toUpperCase()] ?? otherwise
