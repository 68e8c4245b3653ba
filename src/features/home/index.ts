import { lazy } from 'react'

export { MainNavigationShell } from './MainNavigationShell'

export const DashboardScreen = lazy(() =>
  import('./DashboardScreen').then(m => ({ default: m.DashboardScreen })),
)

export const ActivityLogScreen = lazy(() =>
  import('./activity/ActivityLogScreen').then(m => ({ default: m.ActivityLogScreen })),
)
