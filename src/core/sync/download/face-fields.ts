import { isAtSchool, type SantriModel } from '@/core/database'
import { isFaceEmbeddingPresent } from '@/core/faces/embedding'
import { asJsonMap, type JsonMap, readJsonMap } from '@/core/json'
import { parseIntTrimmed } from '@/core/numbers'
import { hasText } from '../wire'
import { ServerRecord, textForm } from './server-record'

/** Made on a device, with 192 values. */
const ON_DEVICE = 'mobilefacenet-192d'
/** Made by the online face service, with 512 values. */
const ONLINE = 'arcface-512d'
const UNNAMED = 'face-api-128d'

type Face = Pick<SantriModel, 'faceEmbedding' | 'faceEnrolledAt' | 'faceModelVersion' | 'faceEmbeddingSynced'>

/**
 * Decides which face a downloaded student has on this device. An enrolment that the school lacks is never
 * lost, and a face made on a device is preferred to others.
 */
export function mergeStudentFaceFields(
  server: JsonMap,
  local: SantriModel | null,
  now = new Date(),
): Face & Pick<SantriModel, 'faceSampleCount'> {
  // The face was deleted on this device. The school's copy must not bring it back.
  if (local?.faceEmbedding === null && !local.faceEmbeddingSynced) {
    return { ...settled(null, null, null), faceEmbeddingSynced: false, faceSampleCount: 0 }
  }
  const face = chooseFace(new ServerRecord(server), local, now)
  const isGone = local?.faceEmbedding && !face.faceEmbedding
  return { ...face, faceSampleCount: countSamples(server, isGone ? null : local, face.faceEmbedding) }
}

function chooseFace(from: ServerRecord, local: SantriModel | null, now: Date): Face {
  const version = from.form('faceModelVersion') ?? UNNAMED
  if (local && !local.faceEmbeddingSynced) {
    return {
      faceEmbedding: local.faceEmbedding,
      faceEnrolledAt: local.faceEnrolledAt ?? now,
      faceModelVersion: local.faceModelVersion ?? version,
      faceEmbeddingSynced: false,
    }
  }

  const onDevice = embeddingOf(from.value('faceEmbedding192d', 'embedding192d'))
  const other = embeddingOf(from.value('faceEmbedding'))
  const enrolledAt = from.date('faceEnrolledAt')

  if (onDevice) return settled(onDevice, ON_DEVICE, enrolledAt ?? local?.faceEnrolledAt ?? null)
  const own = local?.faceModelVersion === ON_DEVICE && isFaceEmbeddingPresent(local) ? local : null
  if (own && !(other && version === ON_DEVICE)) {
    if (other && version === ONLINE) {
      return settled(own.faceEmbedding, ON_DEVICE, enrolledAt ?? own.faceEnrolledAt)
    }
    // The school has lost this face, or never had it, so it goes up again. Of who has left, it was deleted on purpose.
    if (isAtSchool({ status: from.form('status') ?? 'aktif' })) {
      const resent = settled(own.faceEmbedding, ON_DEVICE, own.faceEnrolledAt ?? now)
      return { ...resent, faceEmbeddingSynced: false }
    }
  }
  return other ? settled(other, version, enrolledAt) : settled(null, null, null)
}

const settled = (embedding: string | null, model: string | null, at: Date | null): Face => ({
  faceEmbedding: embedding,
  faceEnrolledAt: at,
  faceModelVersion: model,
  faceEmbeddingSynced: true,
})

function embeddingOf(value: unknown): string | null {
  const text = textForm(value)
  return text && !['', 'null', '[]', '{}'].includes(text.trim()) ? text : null
}

function countSamples(server: JsonMap, local: SantriModel | null, embedding: string | null): number {
  const count = server.faceSampleCount
  if (count !== undefined && count !== null) return parseIntTrimmed(String(count)) ?? 0
  const photos = server.faceSamplePhotos ?? server.samplePhotos
  if (photos !== undefined && photos !== null) {
    const slots = asJsonMap(typeof photos === 'string' ? readJsonMap(photos) : photos)
    return Object.values(slots).filter(hasText).length
  }
  return local && local.faceSampleCount >= 1 ? local.faceSampleCount : embedding ? 1 : 0
}
