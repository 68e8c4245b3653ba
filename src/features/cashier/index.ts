import { lazyScreen } from '@/ui/pages'

export const KasirPosScreen = lazyScreen(() =>
  import('./terminal/KasirPosScreen').then(m => m.KasirPosScreen),
)
export const RiwayatTransaksiKasirScreen = lazyScreen(() =>
  import('./history/RiwayatTransaksiKasirScreen').then(m => m.RiwayatTransaksiKasirScreen),
)
