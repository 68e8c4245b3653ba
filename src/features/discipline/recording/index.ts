import { lazyScreen } from '@/ui/pages'

export const PelanggaranScreen = lazyScreen(() =>
  import('./PelanggaranScreen').then(m => m.PelanggaranScreen),
)
