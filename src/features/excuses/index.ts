import { lazyScreen } from '@/ui/pages'

export { MonitoringHaidScreen, MonitoringSakitScreen, MonitoringTugasScreen } from './monitoring'

export const UdzurHaidScreen = lazyScreen(() => import('./haid/UdzurHaidScreen').then(m => m.UdzurHaidScreen))
export const UdzurSakitScreen = lazyScreen(() =>
  import('./sakit/UdzurSakitScreen').then(m => m.UdzurSakitScreen),
)
export const UdzurTugasScreen = lazyScreen(() =>
  import('./tugas/UdzurTugasScreen').then(m => m.UdzurTugasScreen),
)
