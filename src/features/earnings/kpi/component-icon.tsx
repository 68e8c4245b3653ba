import PermitIcon from '@mui/icons-material/AssignmentReturnOutlined'
import GuestIcon from '@mui/icons-material/BadgeOutlined'
import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CampaignIcon from '@mui/icons-material/CampaignOutlined'
import ScanIcon from '@mui/icons-material/QrCodeScanner'
import ReportIcon from '@mui/icons-material/ReportProblemOutlined'
import StarIcon from '@mui/icons-material/StarBorder'
import type { ReactNode } from 'react'

/** Schools name a part of the score in Indonesian or in English. */
const icons: [keys: string[], icon: ReactNode][] = [
  [['absen', 'attendance'], <CalendarIcon key="" />],
  [['patroli', 'patrol'], <ScanIcon key="" />],
  [['pelanggaran', 'violation'], <ReportIcon key="" />],
  [['tamu', 'guest'], <GuestIcon key="" />],
  [['izin_keluar', 'exitPermit'], <PermitIcon key="" />],
  [['event', 'specialTask'], <CampaignIcon key="" />],
]

export const kpiComponentIcon = (key: string): ReactNode =>
  icons.find(([keys]) => keys.includes(key))?.[1] ?? <StarIcon />
