import { lazyScreen } from '@/ui/pages'

// Everybody's day begins here: loaded with the application, it is there with the first picture.
export { DashboardScreen } from './DashboardScreen'
export { MainNavigationShell } from './MainNavigationShell'

export const ActivityLogScreen = lazyScreen(() =>
  import('./activity/ActivityLogScreen').then(m => m.ActivityLogScreen),
)
