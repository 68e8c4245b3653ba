import type { SantriModel } from '@/core/database'
import { type Embedding, isTemplateModelCompatible } from './embedding'

/** An enrolled student as the matcher knows them. */
export interface FaceTemplate {
  /** Without the stored text of the face, which `embedding` holds as numbers. */
  readonly student: SantriModel
  readonly embedding: Embedding
  readonly modelVersion: string
}

export interface FaceMatchResult {
  /** The student who looks most like the face; the same person only if `isMatch`. */
  readonly student: SantriModel
  /** From 0 to 100. */
  readonly similarity: number
  readonly distance: number
  readonly isMatch: boolean
  /** Somebody else looks almost as much like it. */
  readonly isAmbiguous: boolean
  /** How much farther away the next student is; 1 when there is none. */
  readonly margin: number
  /** At least two students are almost equal to the face. */
  readonly twin: boolean
}

/** From this similarity on a face is taken for a student's, unless another student is about as similar. */
export const MATCH_SIMILARITY = 78
const TWIN = 80
const CLEAR_MARGIN = 0.1
/** The distance of embeddings that cannot be compared. */
const FAR = 999

/** One person's embeddings mostly lie within 0.3, even in motion. Those of two were never nearer than 0.58. */
const SAME_FACE = 0.4

export const isSameFace = (a: Embedding, b: Embedding) => embeddingDistance(a, b) <= SAME_FACE

export const isCompatibleTemplate = ({ modelVersion }: FaceTemplate) =>
  isTemplateModelCompatible(modelVersion)

export function embeddingDistance(a: Embedding, b: Embedding): number {
  if (a.length === 0 || b.length === 0) return FAR
  if (a.length !== b.length) {
    console.warn(
      `⚠️ [FaceBiometrics] Dimensi embedding tidak cocok: ${a.length} vs ${b.length}. Matching ditolak.`,
    )
    return FAR
  }
  let sum = 0
  for (let index = 0; index < a.length; index++) sum += ((a[index] as number) - (b[index] as number)) ** 2
  return Math.sqrt(sum)
}

/** 70 at a distance of 0.8, nothing from 1.3 on. */
function scoreOf(distance: number): number {
  if (distance <= 0.8) return 100 - (distance / 0.8) * 30
  return distance < 1.3 ? 70 - ((distance - 0.8) / 0.5) * 70 : 0
}

/** None when there is nobody to compare with. `onlyUnsynced` leaves out everyone whose face the school knows. */
export function findBestFaceMatch(
  probe: Embedding,
  templates: readonly FaceTemplate[],
  { onlyUnsynced = false } = {},
): FaceMatchResult | null {
  if (probe.length === 0) return null
  let best: FaceTemplate | null = null
  let distance = Number.POSITIVE_INFINITY
  let next = Number.POSITIVE_INFINITY
  for (const template of templates) {
    if (onlyUnsynced && template.student.faceEmbeddingSynced) continue
    if (!isCompatibleTemplate(template)) continue
    const found = embeddingDistance(probe, template.embedding)
    if (found < distance) {
      next = distance
      distance = found
      best = template
    } else if (found < next) next = found
  }
  if (!best) return null
  const similarity = scoreOf(distance)
  const margin = next === Number.POSITIVE_INFINITY ? 1 : next - distance
  const isAmbiguous = margin < CLEAR_MARGIN
  return {
    student: best.student,
    similarity,
    distance,
    isMatch: similarity >= MATCH_SIMILARITY && !isAmbiguous,
    isAmbiguous,
    margin,
    twin: similarity >= TWIN && scoreOf(next) >= TWIN,
  }
}
