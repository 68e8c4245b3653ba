export { DashboardNotifier, dashboardProvider } from './notifier'
export type { DashboardState } from './state'
