import { apiClientProvider } from '@/core/api/client'
import { apiPath } from '@/core/api/path'
import { localDatabaseProvider, type SantriModel } from '@/core/database'
import { loadSamplePhotoBytes } from '@/core/faces'
import { asJsonMap, isJsonMap, type JsonMap } from '@/core/json'
import type { Container } from '@/core/state'
import { type CameraSlot, type SlotName, type SlotPhotos, slotNames } from '../samples'
import { slotSources } from './sources'

/** Somebody is waiting at the tablet, so a photo that takes longer leaves its slot empty. */
const ANSWER_MS = 8000
/** Without the profile photo its small copy would be measured, by which nobody is recognised. */
const PROFILE_PHOTO_MS = 25_000

interface LoadedSlots {
  readonly photos: SlotPhotos
  /** Some photos of the student's enrolment are at the school and could not be loaded. */
  readonly isLacking: boolean
}

/** The photos that a student's slots hold now. If one cannot be read, the next best source for its slot is tried. */
export async function loadSlotPhotos(
  container: Container,
  { serverId, fotoUrl, faceModelVersion }: SantriModel,
  signal: AbortSignal,
): Promise<LoadedSlots> {
  const api = container.get(apiClientProvider)
  const ask = async (path: string, queryParameters = {}): Promise<JsonMap | null> => {
    const options = { queryParameters, signal, receiveTimeoutMs: ANSWER_MS }
    const { data } = asJsonMap(await api.apiGet(path, options))
    return isJsonMap(data) ? data : null
  }
  const [waiting, enrolment] = await Promise.all([
    container.get(localDatabaseProvider).pendingFaceSamples.get(serverId),
    ask(apiPath`absensi/face-enrollment/${serverId}`).catch(error => {
      console.info(`ℹ️ [FaceRecognition] fetchFaceEnrollment deferred: ${error}`)
      return null
    }),
  ])
  const isEnrolled = faceModelVersion !== null
  const sources = slotSources({ fotoUrl, isEnrolled, waiting, enrolment })
  const load = async (slot: SlotName): Promise<Blob | null> => {
    // The other two are worth the longest wait: a save without them would lose them.
    const patienceMs = slot === 'slot1' ? PROFILE_PHOTO_MS : undefined
    for (const photo of sources[slot]) {
      const loaded = await loadSamplePhotoBytes(photo, api, patienceMs)
      if (loaded) return loaded
    }
    if (slot !== 'slot1') return null
    const answer = await ask('siswa/foto', { id: serverId }).catch(() => null)
    return typeof answer?.foto === 'string' ? loadSamplePhotoBytes(answer.foto, api, ANSWER_MS) : null
  }
  const loaded = await Promise.all(slotNames.map(load))
  const photos: SlotPhotos = Object.fromEntries(
    slotNames.flatMap((slot, index) => (loaded[index] ? [[slot, loaded[index]]] : [])),
  )
  const isUnread = (slot: CameraSlot) => sources[slot].length > 0 && !photos[slot]
  const isLacking = enrolment ? isUnread('slot2') || isUnread('slot3') : isEnrolled && !waiting
  return { photos, isLacking }
}
