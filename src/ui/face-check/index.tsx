import type { SantriModel } from '@/core/database'
import { provider } from '@/core/state'
import { lazyScreen, pageStackProvider } from '../pages'
import type { FaceCheck } from './face-verification'

const FaceVerifySantriScreen = lazyScreen(() =>
  import('./FaceVerifySantriScreen').then(m => m.FaceVerifySantriScreen),
)

/** Opens the face camera as a page. Completes with the recognised student, or with none. */
export const faceCheckProvider = provider(
  (_watch, container) => (check: FaceCheck) =>
    container
      .get(pageStackProvider.notifier)
      .pushContent<SantriModel>(<FaceVerifySantriScreen check={check} />),
)
