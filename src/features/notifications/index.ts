import { lazyScreen } from '@/ui/pages'

export const NotificationSettingsScreen = lazy(() =>
  import('./NotificationSettingsScreen').then(module => ({ default: module.NotificationSettingsScreen })),
)
