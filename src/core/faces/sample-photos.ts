import { absoluteUrl } from '@/core/api/address'
import type { ApiClient } from '@/core/api/client'
import { type JsonMap, valueIn } from '@/core/json'
import { resolveMediaUrl } from '@/core/media'
import type { Platform } from '@/platform'
import { type Embedding, weightedMeanEmbedding } from './embedding'
import { embedPhoto } from './recognise'

type PhotoServer = Pick<ApiClient, 'apiGet' | 'baseUrl' | 'initFuture'>

/** How much each photo of an enrolment counts, the best one first. */
export const slotWeights = { slot2: 1.5, slot3: 1.2, slot1: 0.8 } as const

/** A photo as enrolments hold it: the picture itself, an address, or a path on the server. Never fails. */
export async function loadSamplePhotoBytes(
  photo: string,
  api: PhotoServer,
  receiveTimeoutMs?: number,
): Promise<Blob | null> {
  const text = photo.trim()
  if (!/^(https?:\/\/|\/?(api\/)?uploads\/)/.test(text)) return decodeBase64Image(text)
  try {
    await api.initFuture
    // Paths begin at the server's root, beside its API.
    const address = resolveMediaUrl(text, absoluteUrl(api.baseUrl).origin)
    const bytes = address && (await api.apiGet(address, { responseType: 'bytes', receiveTimeoutMs }))
    return bytes instanceof Blob && bytes.size > 0 ? bytes : null
  } catch (error) {
    console.warn(`⚠️ [FaceBiometrics] Gagal unduh foto sample (${text}): ${error}`)
    return null
  }
}

function decodeBase64Image(text: string): Blob | null {
  try {
    const bytes = atob(text.slice(text.lastIndexOf(',') + 1))
    return bytes ? new Blob([Uint8Array.from(bytes, char => char.charCodeAt(0))]) : null
  } catch {
    return null
  }
}

/** One embedding out of an enrolment's photos, named "slot1" to "slot3" or by their numbers alone. */
export async function embeddingFromSamplePhotos(
  photos: JsonMap,
  device: Pick<Platform, 'faceEngine' | 'pictures'>,
  api: PhotoServer,
): Promise<Embedding | null> {
  const embeddings: Embedding[] = []
  const weights: number[] = []
  for (const [slot, weight] of Object.entries(slotWeights)) {
    const embedding = await embedStoredPhoto(valueIn(photos, slot, slot.slice(-1)), device, api)
    if (!embedding) continue
    embeddings.push(embedding)
    weights.push(weight)
  }
  return embeddings.length > 0 ? weightedMeanEmbedding(embeddings, weights) : null
}

/** None when there is no photo, or no face in it. */
export async function embedStoredPhoto(
  photo: unknown,
  device: Pick<Platform, 'faceEngine' | 'pictures'>,
  api: PhotoServer,
): Promise<Embedding | null> {
  if (typeof photo !== 'string' || photo.length < 6) return null
  const bytes = await loadSamplePhotoBytes(photo, api)
  return bytes && embedPhoto(device, bytes)
}
