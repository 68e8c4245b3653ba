import { lazyScreen } from '@/ui/pages'

export const BukuTamuScreen = lazyScreen(() => import('./BukuTamuScreen').then(m => m.BukuTamuScreen))
