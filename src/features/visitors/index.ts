import { lazyScreen } from '@/ui/pages'

export const KunjunganWaliScreen = lazyScreen(() =>
  import('./KunjunganWaliScreen').then(m => m.KunjunganWaliScreen),
)
