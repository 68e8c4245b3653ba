import { lazyScreen } from '@/ui/pages'

export const IzinKeluarScreen = lazyScreen(() =>
  import('./gate/IzinKeluarScreen').then(m => m.IzinKeluarScreen),
)
export const MonitoringIzinKeluarScreen = lazyScreen(() =>
  import('./monitoring/MonitoringIzinScreens').then(m => m.MonitoringIzinKeluarScreen),
)
export const MonitoringIzinPulangScreen = lazyScreen(() =>
  import('./monitoring/MonitoringIzinScreens').then(m => m.MonitoringIzinPulangScreen),
)
export const ValidasiSuratScreen = lazyScreen(() =>
  import('./letters/ValidasiSuratScreen').then(m => m.ValidasiSuratScreen),
)
