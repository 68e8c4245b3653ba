import TaskIcon from '@mui/icons-material/AssignmentOutlined'
import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CampaignIcon from '@mui/icons-material/CampaignOutlined'
import BookIcon from '@mui/icons-material/MenuBookOutlined'
import PhoneIcon from '@mui/icons-material/PhonelinkSetupOutlined'
import ScanIcon from '@mui/icons-material/QrCodeScanner'
import ReportIcon from '@mui/icons-material/ReportProblemOutlined'
import ClockIcon from '@mui/icons-material/Schedule'
import ShieldIcon from '@mui/icons-material/SecurityOutlined'
import StarIcon from '@mui/icons-material/StarBorder'
import SwapIcon from '@mui/icons-material/SwapHoriz'
import type { ReactNode } from 'react'

const icons = new Map<string, ReactNode>([
  ['calendar_today', <CalendarIcon key="" />],
  ['schedule', <ClockIcon key="" />],
  ['security', <ShieldIcon key="" />],
  ['monitor', <PhoneIcon key="" />],
  ['assignment', <TaskIcon key="" />],
  ['qr_code_scanner', <ScanIcon key="" />],
  ['report_problem', <ReportIcon key="" />],
  ['recent_patient', <BookIcon key="" />],
  ['recent_patients', <BookIcon key="" />],
  ['assignment_return', <SwapIcon key="" />],
  ['campaign', <CampaignIcon key="" />],
])

/** By the name that the school sends. */
export const kpiItemIcon = (name: string): ReactNode => icons.get(name) ?? <StarIcon />
