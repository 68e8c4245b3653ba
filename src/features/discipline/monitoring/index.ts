import { lazyScreen } from '@/ui/pages'

export const MonitoringPelanggaranScreen = lazyScreen(() =>
  import('./MonitoringPelanggaranScreen').then(m => m.MonitoringPelanggaranScreen),
)
export const MonitoringPrestasiScreen = lazyScreen(() =>
  import('./MonitoringPrestasiScreen').then(m => m.MonitoringPrestasiScreen),
)
