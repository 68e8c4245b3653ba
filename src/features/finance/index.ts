import { lazyScreen } from '@/ui/pages'

export const TabunganScreen = lazyScreen(() => import('./savings/TabunganScreen').then(m => m.TabunganScreen))
export const TagihanPembayaranScreen = lazyScreen(() =>
  import('./bills/TagihanPembayaranScreen').then(m => m.TagihanPembayaranScreen),
)
