import { lazyScreen } from '@/ui/pages'

export const MonitoringHaidScreen = lazyScreen(() =>
  import('./MonitoringHaidScreen').then(m => m.MonitoringHaidScreen),
)
export const MonitoringSakitScreen = lazyScreen(() =>
  import('./MonitoringSakitScreen').then(m => m.MonitoringSakitScreen),
)
export const MonitoringTugasScreen = lazyScreen(() =>
  import('./MonitoringTugasScreen').then(m => m.MonitoringTugasScreen),
)
