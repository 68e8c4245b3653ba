import { connectivityServiceProvider } from '@/core/api/connectivity'
import { dataSaverProvider } from '@/core/data-saver'
import type { SantriModel } from '@/core/database'
import { platformProvider } from '@/core/device'
import {
  computeFaceEmbedding,
  faceBiometricsProvider,
  hasMatchedNobody,
  normalizePhotoHighRes,
  onlineFacesProvider,
  santriFromCandidate,
} from '@/core/faces'
import { base64Of } from '@/core/media'
import type { Container } from '@/core/state'

export interface PhotoMatch {
  readonly student: SantriModel | null
  /** How similar the photo is to the student, or to the most similar one when nobody matches; from 0 to 100. */
  readonly similarity: number | null
}

const nobody: PhotoMatch = { student: null, similarity: null }

/** Finds the student on a photo. The settings say whether the device or the school is asked first. Never fails. */
export async function identifyPhoto(container: Container, photo: Blob): Promise<PhotoMatch> {
  const settings = container.get(dataSaverProvider.notifier)
  await settings.loaded
  const { offlineFirstFace, allowOnlineFallback } = settings.state
  if (offlineFirstFace) {
    const local = await matchPhotoOffline(container, photo)
    if (local.student || !allowOnlineFallback) return local
    const school = await verifyPhotoOnline(container, photo)
    return school.student ? school : local
  }
  const school = await verifyPhotoOnline(container, photo)
  if (school.student) return school
  // The school knows every face except those that this device has not sent yet.
  const local = await matchPhotoOffline(container, photo, school.isStranger)
  return local.student || school.similarity === null ? local : school
}

async function verifyPhotoOnline(
  container: Container,
  photo: Blob,
): Promise<PhotoMatch & { isStranger: boolean }> {
  const failed = { ...nobody, isStranger: false }
  if (!(await container.get(connectivityServiceProvider).hasConnection())) return failed
  try {
    const upright = await normalizePhotoHighRes(container.get(platformProvider), photo)
    const answer = await container.get(onlineFacesProvider).verifyFaceOnline(await base64Of(upright))
    const { isMatch, candidate, similarity } = answer
    return {
      student: isMatch && candidate ? await santriFromCandidate(container, candidate) : null,
      similarity: similarity > 0 ? similarity : null,
      isStranger: hasMatchedNobody(answer),
    }
  } catch (error) {
    console.info(`ℹ️ [FaceScan] Online verify failed: ${error}`)
    return failed
  }
}

async function matchPhotoOffline(
  container: Container,
  photo: Blob,
  onlyUnsynced = false,
): Promise<PhotoMatch> {
  const biometrics = container.get(faceBiometricsProvider)
  await biometrics.warmUpFaceCache()
  const embedding = await computeFaceEmbedding(container.get(platformProvider), photo)
  const match = biometrics.matchCachedTemplates(embedding, { onlyUnsynced })
  if (match?.isMatch) return { student: match.student, similarity: match.similarity }
  return match && !onlyUnsynced ? { student: null, similarity: match.similarity } : nobody
}
