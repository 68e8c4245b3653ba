import { lazyScreen } from '@/ui/pages'

export const InformasiGajiScreen = lazyScreen(() =>
  import('./salary/InformasiGajiScreen').then(m => m.InformasiGajiScreen),
)
export const KpiSayaScreen = lazyScreen(() => import('./kpi/KpiSayaScreen').then(m => m.KpiSayaScreen))
export const RiwayatKpiScreen = lazyScreen(() =>
  import('./kpi/RiwayatKpiScreen').then(m => m.RiwayatKpiScreen),
)
