export { type ScreenTimeService, type ScreenTimeState, screenTimeServiceProvider } from './service'
