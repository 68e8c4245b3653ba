import { lazyScreen } from '@/ui/pages'

export const LaporPengurusScreen = lazyScreen(() =>
  import('./LaporPengurusScreen').then(m => m.LaporPengurusScreen),
)
