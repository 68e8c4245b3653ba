import { lazyScreen } from '@/ui/pages'

export const NotificationSettingsScreen = lazyScreen(() =>
  import('./NotificationSettingsScreen').then(m => m.NotificationSettingsScreen),
)
