import { lazyScreen } from '@/ui/pages'

export { MainNavigationShell } from './MainNavigationShell'

// Everybody's day begins here, so the code comes while the device's data is still being opened.
import('./DashboardScreen').catch(() => {})

export const DashboardScreen = lazyScreen(() => import('./DashboardScreen').then(m => m.DashboardScreen))

export const ActivityLogScreen = lazyScreen(() =>
  import('./activity/ActivityLogScreen').then(m => m.ActivityLogScreen),
)
