import type { SantriModel } from '@/core/database'
import { provider } from '@/core/state'
import { snackbarsProvider } from '../overlays'

export interface FaceCheck {
  readonly title: string
  /** Without an expected student everybody who is recognised is accepted. */
  readonly expectedServerId?: string
  readonly expectedName?: string
  /** Asks once more before the page closes with the student. */
  readonly confirmSelection?: boolean
}

/** Opens the face camera as a page; completes with the student who stood before it, or with none. */
export const faceCheckProvider = provider(
  (_watch, container) =>
    async ({ title }: FaceCheck): Promise<SantriModel | undefined> => {
      container.get(snackbarsProvider.notifier).show(`${title} dalam tahap pengembangan.`)
      return undefined
    },
)
