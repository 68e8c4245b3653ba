import type { Platform } from '@/platform'
import type { FacePlace } from '@/platform/faces'
import { pseudoEmbeddingFromBytes } from './embedding'

type FaceDevice = Pick<Platform, 'faceEngine' | 'pictures'>

/**
 * What may be stored of a photo: the embedding of its largest face. None without a face in it. Fails when the
 * model is missing, so that the photo can be tried again.
 */
export async function embedPhoto(
  { faceEngine, pictures }: FaceDevice,
  photo: Blob,
): Promise<number[] | null> {
  const picture = await pictures.open(photo)
  if (!picture) return null
  try {
    const [face] = await faceEngine.detectFaces(picture, 'photo')
    return face ? await faceEngine.embedFace(picture, face) : null
  } finally {
    picture.close()
  }
}

/** For scanning a photo, never for storing. Never fails: if nothing can be measured, the result matches nobody. */
export async function computeFaceEmbedding(
  { faceEngine, pictures }: FaceDevice,
  photo: Blob,
  face?: FacePlace,
): Promise<number[]> {
  const picture = await pictures.open(photo)
  try {
    if (picture) {
      const place = face ?? (await faceEngine.detectFaces(picture, 'photo'))[0]
      return await faceEngine.embedFace(picture, place ?? null)
    }
  } catch (error) {
    console.warn(`⚠️ [FaceRecognition] Error inference MobileFaceNet: ${error}`)
  } finally {
    picture?.close()
  }
  return pseudoEmbeddingFromBytes(new Uint8Array(await photo.arrayBuffer()))
}
