import HistoryIcon from '@mui/icons-material/History'
import HomeIcon from '@mui/icons-material/Home'
import HomeOutlinedIcon from '@mui/icons-material/HomeOutlined'
import PersonIcon from '@mui/icons-material/Person'
import PersonOutlinedIcon from '@mui/icons-material/PersonOutlined'
import type { ReactNode } from 'react'
import { normalizeRoleText } from '@/core/session/role-names'
import { isStudentOrGuardian } from '@/core/session/roles'
import type { UserModel } from '@/core/session/user'

export interface Tab {
  readonly label: string
  readonly path: string
  readonly icon: ReactNode
  readonly selectedIcon: ReactNode
}

const activity = {
  label: 'Aktifitas',
  path: '/activity',
  icon: <HistoryIcon />,
  selectedIcon: <HistoryIcon />,
}
const home = { label: 'Home', path: '/', icon: <HomeOutlinedIcon />, selectedIcon: <HomeIcon /> }
const profile = {
  label: 'Profil',
  path: '/profile',
  icon: <PersonOutlinedIcon />,
  selectedIcon: <PersonIcon />,
}

/** Only people who record something have a tab with the log of their own records. */
export function tabsFor(user: UserModel | null): readonly Tab[] {
  const showActivityTab = !isStudentOrGuardian(user) && normalizeRoleText(user?.role ?? '') !== 'kasir'
  return showActivityTab ? [activity, home, profile] : [home, profile]
}

/** A page without a tab of its own belongs to home, from where it was opened. */
export function selectedTab(tabs: readonly Tab[], path: string): Tab {
  return tabs.find(tab => tab !== home && path.startsWith(tab.path)) ?? home
}
