import { lazy } from 'react'

export { MainNavigationShell } from './MainNavigationShell'

// Everybody's day begins here, so the code comes while the device's data is still being opened.
const dashboard = import('./DashboardScreen')

export const DashboardScreen = lazy(() => dashboard.then(m => ({ default: m.DashboardScreen })))

export const ActivityLogScreen = lazy(() =>
  import('./activity/ActivityLogScreen').then(m => ({ default: m.ActivityLogScreen })),
)
