import { type Embedding, type FaceBiometrics, isSameFace, MATCH_SIMILARITY } from '@/core/faces'

/** Whom a look has recognised, and the face that it saw. */
export interface Recognised {
  readonly serverId: string
  /** None when the face could not be measured. */
  readonly embedding: Embedding | null
  /** In milliseconds. */
  readonly at: number
}

/**
 * Somebody who was recognised within this time still stands there. Later, in a hurried queue, it may be the next one.
 */
export const STILL_THERE_MS = 500

/** For a student whose face is not on this device, two similar looks are trusted for so long. */
const TRUSTED_MS = 5000

/**
 * Whether this is still the face of the student who was recognised. Then nobody has to be asked or recorded again. In
 * doubt it says no: a wrong no costs one more look, but a wrong yes leaves out the next one in the queue.
 */
export function isStillThere(
  { serverId, embedding: before, at }: Recognised,
  embedding: Embedding | null,
  biometrics: Pick<FaceBiometrics, 'matchCachedTemplates'>,
  now: number,
): boolean {
  if (!embedding || !isSameSeen(before, embedding)) return false
  const match = biometrics.matchCachedTemplates(embedding)
  if (!match || match.similarity < MATCH_SIMILARITY) return now - at < TRUSTED_MS
  return match.isMatch && match.student.serverId === serverId
}

/** Two looks at one person. False when one of them could not be measured. */
export const isSameSeen = (one: Embedding | null | undefined, other: Embedding | null) =>
  Boolean(one && other && isSameFace(one, other))
