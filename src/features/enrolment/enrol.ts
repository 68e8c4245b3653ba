import type { SantriModel } from '@/core/database'
import { platformProvider } from '@/core/device'
import {
  compressFaceImage,
  cropBiometricSample,
  embedPhoto,
  engineFailureText,
  slotWeights,
  weightedMeanEmbedding,
} from '@/core/faces'
import { dataUriOf } from '@/core/media'
import type { Container } from '@/core/state'
import type { Platform } from '@/platform'
import { type SlotPhotos, slotNames } from './samples'
import { storeFace } from './store-face'

/** The sizes in which the photos are sent. */
const profileSize = { width: 160, height: 160, quality: 65 }
const sampleSize = { width: 480, height: 480, quality: 78 }

/** Combines all photos that show a face into one face, and stores it. Completes with the number of these photos. */
export async function enrollFaceFromSlots(
  container: Container,
  student: SantriModel,
  photos: SlotPhotos,
): Promise<number> {
  const platform = container.get(platformProvider)
  await platform.faceEngine.open().catch(() => {
    throw new Error(engineFailureText)
  })
  const samples = []
  for (const slot of slotNames) {
    const photo = photos[slot]
    const sample = photo && slot !== 'slot1' ? await squareOf(platform, photo) : photo
    const embedding = sample && (await embedPhoto(platform, sample))
    if (!embedding) continue
    const size = slot === 'slot1' ? profileSize : sampleSize
    const uri = await dataUriOf(await compressFaceImage(platform, sample, size))
    samples.push({ slot, embedding, uri })
  }
  if (samples.length === 0) {
    throw new Error(
      'Tidak ada sampel wajah valid yang dapat diekstrak. Pastikan foto memuat wajah yang jelas.',
    )
  }
  const centroid = weightedMeanEmbedding(
    samples.map(({ embedding }) => embedding),
    samples.map(({ slot }) => slotWeights[slot]),
  )
  const face = { embedding: JSON.stringify(centroid), enrolledAt: new Date(), sampleCount: samples.length }
  await storeFace(container, student, face, Object.fromEntries(samples.map(({ slot, uri }) => [slot, uri])))
  return samples.length
}

/** An earlier enrolment made this photo square. Cutting it again at every save would lose the face's edges. */
async function squareOf(platform: Platform, photo: Blob): Promise<Blob> {
  const picture = await platform.pictures.open(photo)
  const isSample = picture?.width === picture?.height
  picture?.close()
  return isSample ? photo : cropBiometricSample(platform, photo, null)
}
