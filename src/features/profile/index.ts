import { lazy } from 'react'

export { updateCheckProvider } from './update-check'

export const ProfileScreen = lazy(() => import('./ProfileScreen').then(m => ({ default: m.ProfileScreen })))

export const DataSaverSettingsScreen = lazy(() =>
  import('./data-saver/DataSaverSettingsScreen').then(m => ({ default: m.DataSaverSettingsScreen })),
)
