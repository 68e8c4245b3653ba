import { lazyScreen } from '@/ui/pages'

export const ShiftSwapScreen = lazyScreen(() => import('./ShiftSwapScreen').then(m => m.ShiftSwapScreen))
