import { lazyScreen } from '@/ui/pages'

export const InfoSantriScreen = lazyScreen(() =>
  import('./info/InfoSantriScreen').then(m => m.InfoSantriScreen),
)
export const PortalSantriScreen = lazyScreen(() =>
  import('./PortalSantriScreen').then(m => m.PortalSantriScreen),
)
export const LaporanAkademikScreen = lazyScreen(() =>
  import('./report/LaporanAkademikScreen').then(m => m.LaporanAkademikScreen),
)
