import { lazyScreen } from '@/ui/pages'

export const DataSantriScreen = lazyScreen(() => import('./DataSantriScreen').then(m => m.DataSantriScreen))
