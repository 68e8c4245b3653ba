import { connectivityServiceProvider } from '@/core/api/connectivity'
import type { DataSaverSettings } from '@/core/data-saver'
import { platformProvider } from '@/core/device'
import {
  base64Of,
  cameraFrameToJpeg,
  faceBiometricsProvider,
  isServiceInTrouble,
  MATCH_SIMILARITY,
  type OnlineFaceMatch,
  onlineFacesProvider,
  santriFromCandidate,
} from '@/core/faces'
import { fitted } from '@/core/media'
import type { Container } from '@/core/state'
import type { DetectedFace } from '@/platform/faces'
import { pairByOverlap } from './pairing'
import { type FaceOutcome, percent, type TrackedFace } from './tracked-face'

/** A face in view, with what is remembered of it. */
export interface SeenFace extends DetectedFace {
  readonly trackingId: number
  readonly tracked: TrackedFace
}

export type Outcomes = Map<SeenFace, FaceOutcome>

const FALLBACK_GAP_MS = 3500
const PHOTO_SIDE = 960

/** Says who several people are: by the faces on this device and the school's service, in the order of the settings. */
export class FaceGroupIdentifier {
  #lastRequestAt = Number.NEGATIVE_INFINITY

  constructor(private readonly container: Container) {}

  async identify(frame: ImageBitmap, faces: readonly SeenFace[], settings: DataSaverSettings) {
    const outcomes: Outcomes = new Map()
    const stillUnknown = () => faces.filter(face => outcomes.get(face)?.kind !== 'found')
    if (settings.offlineFirstFace) {
      await this.#matchFacesLocally(frame, faces, outcomes)
      const now = Date.now()
      const strangers = stillUnknown().filter(
        face => outcomes.get(face)?.kind !== 'pending' && face.tracked.needsOnlineTry(now),
      )
      if (settings.allowMultiRemoteFallback && now - this.#lastRequestAt >= FALLBACK_GAP_MS) {
        await this.#matchFacesOnline(frame, strangers, outcomes)
      }
      return outcomes
    }
    // The school knows every face but those that have yet to reach it.
    const onlyUnsynced = await this.#matchFacesOnline(frame, faces, outcomes)
    await this.#matchFacesLocally(frame, stillUnknown(), outcomes, onlyUnsynced)
    return outcomes
  }

  async #matchFacesLocally(
    frame: ImageBitmap,
    faces: readonly SeenFace[],
    outcomes: Outcomes,
    onlyUnsynced = false,
  ): Promise<void> {
    const biometrics = this.container.get(faceBiometricsProvider)
    const { faceEngine } = this.container.get(platformProvider)
    await biometrics.warmUpFaceCache()
    const templates = biometrics.cachedFaceTemplates()
    if (onlyUnsynced && templates.every(({ student }) => student.faceEmbeddingSynced)) return
    for (const face of faces) {
      try {
        const embedding = await faceEngine.embedFace(frame, face)
        const match = biometrics.matchCachedTemplates(embedding, { onlyUnsynced })
        if (match?.isMatch) {
          const { student: santri, similarity } = match
          const isConfirmed = face.tracked.confirmHit(santri.serverId, Date.now())
          outcomes.set(
            face,
            isConfirmed
              ? { kind: 'found', santri, similarity }
              : { kind: 'pending', santriId: santri.serverId },
          )
          continue
        }
        face.tracked.forgetHit()
        if (onlyUnsynced) continue
        const label = templates.length > 0 ? 'Tidak Dikenal' : 'Cache Kosong'
        outcomes.set(
          face,
          // Any stranger is about as far from one student as from another: that is no likeness.
          match?.isAmbiguous && match.similarity >= MATCH_SIMILARITY
            ? { kind: 'ambiguous', label: `Mirip (${percent(match.similarity)})` }
            : { kind: 'unknown', label, similarity: match?.similarity ?? 0 },
        )
      } catch (error) {
        console.warn(`⚠️ [MultiFaceScanner] Offline multi-match error: ${error}`)
      }
    }
  }

  /** True when the school has answered, so that this device need not repeat its work. */
  async #matchFacesOnline(
    frame: ImageBitmap,
    faces: readonly SeenFace[],
    outcomes: Outcomes,
  ): Promise<boolean> {
    const online = this.container.get(onlineFacesProvider)
    if (faces.length === 0 || online.isMultiFaceBreakerOpen()) return false
    if (!(await this.container.get(connectivityServiceProvider).hasConnection())) return false
    this.#lastRequestAt = Date.now()
    try {
      const photo = await cameraFrameToJpeg(this.container.get(platformProvider), frame, PHOTO_SIDE)
      const answer = await online.verifyFacesOnlineMulti(await base64Of(photo))
      if (isServiceInTrouble(answer)) {
        online.recordMultiOnlineFailure()
        return false
      }
      online.resetMultiFaceBreaker()
      const { width, height } = fitted(frame, PHOTO_SIDE)
      const sent = { width: answer.imageWidth || width, height: answer.imageHeight || height }
      const results = answer.success ? answer.results : []
      for (const [face, result] of pairByOverlap(faces, frame, results, sent)) {
        const outcome = await this.#outcomeOf(result)
        if (outcome.kind === 'found') face.tracked.forgetHit()
        outcomes.set(face, outcome)
      }
      return true
    } catch (error) {
      online.recordMultiOnlineFailure()
      console.info(`ℹ️ [MultiFaceScanner] Online multi-verify error: ${error}`)
      return false
    } finally {
      for (const face of faces) if (outcomes.get(face)?.kind !== 'found') face.tracked.missOnline(Date.now())
    }
  }

  async #outcomeOf({ isMatch, isAmbiguous, similarity, candidate }: OnlineFaceMatch): Promise<FaceOutcome> {
    const santri = isMatch && candidate && (await santriFromCandidate(this.container, candidate))
    if (santri) return { kind: 'found', santri, similarity }
    if (isAmbiguous) return { kind: 'ambiguous', label: 'Mirip / Ambigu' }
    return { kind: 'unknown', label: 'Tidak Dikenal', similarity }
  }
}
