import { type Embedding, type FaceBiometrics, isSameFace, MATCH_SIMILARITY } from '@/core/faces'

/** Whom a look has recognised, and the face that it saw. */
export interface Recognised {
  readonly serverId: string
  /** None when the face could not be measured. */
  readonly embedding: Embedding | null
  /** In milliseconds. */
  readonly at: number
}

/** Whoever was recognised within this time reads it. Later, in a hurried queue, the next one stands there. */
export const STILL_THERE_MS = 500

/** Of a student whom this device does not know, the measure alone counts this long. */
const TRUSTED_MS = 5000

/**
 * Whether the face is still that of the one who was recognised: they need neither be asked for nor recorded again.
 * In doubt it says no. A wrong yes leaves out the next one in the queue, a wrong no costs one more look.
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
