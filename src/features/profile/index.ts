import { lazyScreen } from '@/ui/pages'

export const ProfileScreen = lazyScreen(() => import('./ProfileScreen').then(m => m.ProfileScreen))

export const DataSaverSettingsScreen = lazyScreen(() =>
  import('./data-saver/DataSaverSettingsScreen').then(m => m.DataSaverSettingsScreen),
)
