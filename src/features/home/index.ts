import { lazyScreen } from '@/ui/pages'

// Loaded with the application instead of by `lazyScreen`, because everybody sees the home screen first.
export { DashboardScreen } from './DashboardScreen'
export { MainNavigationShell } from './MainNavigationShell'

export const ActivityLogScreen = lazyScreen(() =>
  import('./activity/ActivityLogScreen').then(m => m.ActivityLogScreen),
)
