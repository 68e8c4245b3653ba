import { asJsonMap, type JsonMap, readJsonMap, textOr, valueIn } from '@/core/json'
import { lenientInt } from '@/core/numbers'
import { type Embedding, isTemplateModelCompatible, parseEmbeddingText } from './embedding'

const LENGTH = 192
/** Shorter texts are no photo. */
const SHORTEST_PHOTO = 11

/** A student's enrolment, as the school lists it. */
export interface SchoolFace {
  readonly serverId: string
  readonly sampleCount: number
  /** The time as the school writes it; empty when it names none. */
  readonly enrolledAt: string
  /** None when the school only has the embedding of another model. */
  readonly embedding: Embedding | null
  readonly isEnrolled: boolean
}

export function readSchoolFace(item: JsonMap): SchoolFace {
  const enrolledAt = textOr(item.faceEnrolledAt, '')
  const ofNamedModel = valueIn(item, 'faceEmbedding', 'embedding')
  const sampleCount = countSamples(item)
  return {
    serverId: textOr(valueIn(item, 'id', 'siswaId'), ''),
    sampleCount,
    enrolledAt,
    embedding:
      deviceEmbeddingIn(item) ??
      (isTemplateModelCompatible(textOr(item.faceModelVersion, '')) ? wholeEmbedding(ofNamedModel) : null),
    isEnrolled: enrolledAt !== '' || sampleCount > 0,
  }
}

/** An embedding that another device has measured, which this one can use as it is. */
export const deviceEmbeddingIn = (item: JsonMap) =>
  wholeEmbedding(valueIn(item, 'embedding192d', 'faceEmbedding192d'))

export function wholeEmbedding(value: unknown): Embedding | null {
  const embedding = parseEmbeddingText(value)
  return embedding?.length === LENGTH ? embedding : null
}

function countSamples(item: JsonMap): number {
  const photos = valueIn(item, 'faceSamplePhotos', 'samplePhotos')
  const slots = asJsonMap(typeof photos === 'string' ? readJsonMap(photos) : photos)
  const photoCount = Object.values(slots).filter(photo => textOr(photo, '').length >= SHORTEST_PHOTO).length
  const embedding = valueIn(item, 'faceEmbedding', 'embedding', 'embedding192d', 'faceEmbedding192d')
  return lenientInt(item.sampleCount) || photoCount || (embedding === null ? 0 : 1)
}
