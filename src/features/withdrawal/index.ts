import { lazyScreen } from '@/ui/pages'

export const SantriBoyongScreen = lazyScreen(() =>
  import('./SantriBoyongScreen').then(m => m.SantriBoyongScreen),
)
