import { lazy } from 'react'

export { MainNavigationShell } from './MainNavigationShell'

export const DashboardScreen = lazy(() =>
  import('./DashboardScreen').then(m => ({ default: m.DashboardScreen })),
)
