import { lazy } from 'react'

export const NotificationSettingsScreen = lazy(() =>
  import('./NotificationSettingsScreen').then(module => ({ default: module.NotificationSettingsScreen })),
)
