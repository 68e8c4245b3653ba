/*
 * Offers the two student screens through dynamic imports, which load their code separately.
 */
import { lazyScreen } from '@/ui/pages'

export const DataSantriScreen = lazyScreen(() => import('./DataSantriScreen').then(m => m.DataSantriScreen))
export const FaceProfileScanScreen = lazyScreen(() =>
  import('./face-profile/FaceProfileScanScreen').then(m => m.FaceProfileScanScreen),
)
