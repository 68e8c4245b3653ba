import type { SantriModel } from '@/core/database'
import type { Embedding } from '@/core/faces'

/** A face that holds still. */
export interface Look {
  /** In milliseconds. */
  readonly at: number
  /** None when the face could not be measured. */
  readonly embedding: Embedding | null
  /** The frame as a JPEG, made when it is first needed. */
  readonly photo: () => Promise<Blob>
  /** Aborted when the camera ends or is changed. */
  readonly signal: AbortSignal
}

export interface Found {
  readonly outcome: 'found'
  readonly student: SantriModel
  readonly similarity: number
}

/** What a look has found out. After "unsure" the next one decides. */
export type Finding =
  Found | { readonly outcome: 'unsure' } | { readonly outcome: 'unknown'; readonly message: string | null }

/** Whoever still stands there has been looked at again within this time. */
export const NEXT_LOOK_MS = 2000
