import { lazyScreen } from '@/ui/pages'

export const FaceEnrollmentScreen = lazyScreen(() =>
  import('./FaceEnrollmentScreen').then(m => m.FaceEnrollmentScreen),
)
