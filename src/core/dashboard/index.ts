export { DashboardNotifier, dashboardProvider } from './notifier'
export type { DashboardState } from './state'
export { watchSyncEnd } from './sync-end'
