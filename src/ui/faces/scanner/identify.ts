import { connectivityServiceProvider } from '@/core/api/connectivity'
import { dataSaverProvider } from '@/core/data-saver'
import type { SantriModel } from '@/core/database'
import { platformProvider } from '@/core/device'
import {
  base64Of,
  type FaceMatchResult,
  type FaceTemplate,
  faceBiometricsProvider,
  isCompatibleTemplate,
  isServiceInTrouble,
  onlineFacesProvider,
  santriFromCandidate,
} from '@/core/faces'
import type { Container } from '@/core/state'
import type { FacePlace } from '@/platform/faces'
import type { FaceStability } from './stability'

/** A face that holds still. */
export interface Look {
  readonly frame: ImageBitmap
  readonly face: FacePlace
  readonly trackingId: number | null
  /** The frame as a JPEG, made when it is first needed. */
  readonly photo: () => Promise<Blob>
}

export type Finding =
  | { readonly outcome: 'found'; readonly student: SantriModel; readonly similarity: number }
  /** One look says so; the next one decides. */
  | { readonly outcome: 'unsure' }
  | { readonly outcome: 'unknown'; readonly message: string | null }

type SchoolAnswer =
  | Extract<Finding, { outcome: 'found' }>
  | { readonly outcome: 'notAsked' | 'noMatch' | 'failed'; readonly message: string | null }

const FALLBACK_GAP_MS = 3000
const MISS_KEEPS_MS = 7000

const notAsked: SchoolAnswer = { outcome: 'notAsked', message: null }
const unknown = (message: string | null): Finding => ({ outcome: 'unknown', message })

/** Says who somebody is: by the faces on this device and the school's service, in the order of the settings. */
export class FaceIdentifier {
  #isOnline = true
  #lastRequestAt = Number.NEGATIVE_INFINITY
  #lastMiss = { trackingId: null as number | null, at: Number.NEGATIVE_INFINITY }

  constructor(
    private readonly container: Container,
    private readonly stability: FaceStability,
  ) {}

  /** What the person reads meanwhile. */
  scannerStatusText(): string {
    const online = this.container.get(onlineFacesProvider)
    const { offlineFirstFace } = this.container.get(dataSaverProvider)
    return !offlineFirstFace && this.#isOnline && !online.isOnlineBreakerOpen()
      ? 'Mengidentifikasi wajah via InsightFace...'
      : 'Memindai wajah via AI lokal...'
  }

  async identify(look: Look): Promise<Finding> {
    const settings = this.container.get(dataSaverProvider.notifier)
    await settings.loaded
    const { offlineFirstFace, allowOnlineFallback } = settings.state
    this.#isOnline = await this.container.get(connectivityServiceProvider).hasConnection()
    if (offlineFirstFace) {
      const local = await this.#matchOffline(look)
      if (local.outcome !== 'unknown' || !allowOnlineFallback) return local
      const school = this.#isFallbackDue(look) ? await this.#askSchool(look) : notAsked
      return school.outcome === 'found' ? school : unknown(school.message ?? local.message)
    }
    const school = await this.#askSchool(look)
    if (school.outcome === 'found') return school
    // The school knows every face but those that have yet to reach it.
    const onlyUnsynced = school.outcome === 'noMatch'
    const local = await this.#matchOffline(look, {
      onlyUnsynced,
      hasSchoolFailed: school.outcome === 'failed',
    })
    return local.outcome === 'unknown' ? unknown(local.message ?? school.message) : local
  }

  async #matchOffline(
    { frame, face }: Look,
    { onlyUnsynced = false, hasSchoolFailed = false } = {},
  ): Promise<Finding> {
    const biometrics = this.container.get(faceBiometricsProvider)
    try {
      await biometrics.warmUpFaceCache()
      const templates = biometrics.cachedFaceTemplates()
      if (onlyUnsynced && templates.every(({ student }) => student.faceEmbeddingSynced)) return unknown(null)
      const embedding = await this.container.get(platformProvider).faceEngine.embedFace(frame, face)
      const match = biometrics.matchCachedTemplates(embedding, { onlyUnsynced })
      if (match?.isMatch) {
        const { student, similarity } = match
        const isConfirmed = this.stability.confirmHit(student.serverId, Date.now())
        return isConfirmed ? { outcome: 'found', student, similarity } : { outcome: 'unsure' }
      }
      this.stability.forgetHit()
      return unknown(onlyUnsynced ? null : missText(templates, match, hasSchoolFailed))
    } catch (error) {
      console.warn(`⚠️ [FaceScanner] Offline matching error: ${error}`)
      return unknown(null)
    }
  }

  /** A face that the school has just not known is not sent again at once, nor are several in a row. */
  #isFallbackDue({ trackingId }: Look): boolean {
    const { trackingId: missed, at } = this.#lastMiss
    const now = Date.now()
    const isNews = trackingId === null || trackingId !== missed || now - at > MISS_KEEPS_MS
    return isNews && now - this.#lastRequestAt >= FALLBACK_GAP_MS
  }

  async #askSchool({ trackingId, photo }: Look): Promise<SchoolAnswer> {
    const online = this.container.get(onlineFacesProvider)
    if (!this.#isOnline || online.isOnlineBreakerOpen()) return notAsked
    this.#lastRequestAt = Date.now()
    try {
      const answer = await online.verifyFaceOnline(await base64Of(await photo()))
      const said = answer.message?.trim() ?? ''
      if (isServiceInTrouble(answer)) {
        online.recordOnlineFailure()
        return { outcome: 'failed', message: 'AI Server gangguan, memakai mode lokal' }
      }
      online.resetOnlineBreaker()
      const student =
        answer.isMatch && answer.candidate && (await santriFromCandidate(this.container, answer.candidate))
      if (student) {
        this.stability.forgetHit()
        return { outcome: 'found', student, similarity: answer.similarity }
      }
      this.#lastMiss = { trackingId, at: Date.now() }
      return { outcome: 'noMatch', message: said || null }
    } catch (error) {
      online.recordOnlineFailure()
      console.info(`ℹ️ [FaceScanner] InsightFace online error: ${error}`)
      return { outcome: 'failed', message: 'Koneksi AI server gagal, memakai mode lokal' }
    }
  }
}

function missText(
  templates: readonly FaceTemplate[],
  match: FaceMatchResult | null,
  hasSchoolFailed: boolean,
): string | null {
  if (templates.length === 0) {
    return hasSchoolFailed
      ? 'Server AI error & data wajah lokal kosong (Sinkron Data)'
      : 'Data wajah belum sinkron — lakukan Sinkron Data'
  }
  if (!templates.some(isCompatibleTemplate)) {
    return `Template lokal (0/${templates.length}) belum terkonversi — Sinkron Ulang`
  }
  if (!match) return null
  const score = `${Math.round(match.similarity)}%`
  if (match.isAmbiguous) return `Kemiripan tipis (${score}) — dekatkan & hadap lurus`
  return hasSchoolFailed
    ? `AI Server error • Lokal: ${score} (belum cocok)`
    : `Wajah tidak cocok (skor ${score})`
}
