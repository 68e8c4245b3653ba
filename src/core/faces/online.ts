import { apiClientProvider } from '@/core/api/client'
import type { SchoolApi } from '@/core/api/contract'
import { sessionScopeProvider } from '@/core/session/scope'
import { provider } from '@/core/state'
import { BREAK_MS, CircuitBreaker } from './circuit-breaker'
import {
  type FaceVerifyResponse,
  type MultiFaceBatchResult,
  parseFaceVerifyResponse,
  parseMultiFaceBatch,
} from './online-answers'

const THRESHOLD = 43
const MOST_FACES = 6

/**
 * The school's face service. Callers also report how it went, because only they know which answer is a failure:
 *
 *     const online = container.get(onlineFacesProvider)
 *     if (online.isMultiFaceBreakerOpen()) return matchOnDevice()
 *     try {
 *       const batch = await online.verifyFacesOnlineMulti(photoBase64)
 *       online.resetMultiFaceBreaker()
 *       … batch.results, each with its `box` in pixels of that photo
 *     } catch {
 *       online.recordMultiOnlineFailure()
 *     }
 *
 * The photo is a JPEG in base64, without "data:image/jpeg;base64,". One face and several have a circuit breaker each.
 * `compareByOverlap` helps to find which face in view belongs to which face of the answer.
 */
export class OnlineFaceService {
  readonly #one = new CircuitBreaker()
  readonly #several = new CircuitBreaker()

  constructor(
    private readonly api: Pick<SchoolApi, 'apiPost'>,
    private readonly session: () => AbortSignal,
  ) {}

  async verifyFaceOnline(photoBase64: string): Promise<FaceVerifyResponse> {
    const body = {
      ...(photoBase64 && { photoBase64 }),
      faceModelVersion: 'arcface-512d',
      threshold: THRESHOLD,
    }
    return parseFaceVerifyResponse(await this.#post('absensi/face-verify', body, 3000, 3000))
  }

  async verifyFacesOnlineMulti(photoBase64: string): Promise<MultiFaceBatchResult> {
    const body = { photoBase64, threshold: THRESHOLD, maxFaces: MOST_FACES }
    return parseMultiFaceBatch(await this.#post('absensi/face-verify-multi', body, 4000, 6000))
  }

  readonly isOnlineBreakerOpen = () => this.#one.isOpen()
  readonly recordOnlineFailure = () => {
    const failures = this.#one.recordFailure()
    if (!this.#one.isOpen()) return
    console.warn(
      `⚡ [FaceScanner] Circuit breaker OPEN: InsightFace online dilewati selama ${BREAK_MS / 1000}s setelah ${failures} kegagalan berturut.`,
    )
  }
  readonly resetOnlineBreaker = () => this.#one.reset()

  readonly isMultiFaceBreakerOpen = () => this.#several.isOpen()
  readonly recordMultiOnlineFailure = () => void this.#several.recordFailure()
  readonly resetMultiFaceBreaker = () => this.#several.reset()

  /** A large photo or a session renewal may prolong a request. A queue cannot wait, so the time limit is set here. */
  async #post(path: string, body: object, sendTimeoutMs: number, receiveTimeoutMs: number): Promise<unknown> {
    const signal = AbortSignal.any([this.session(), AbortSignal.timeout(sendTimeoutMs + receiveTimeoutMs)])
    signal.throwIfAborted()
    const ended = new Promise<never>((_resolve, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason))
    })
    return Promise.race([this.api.apiPost(path, body, { sendTimeoutMs, receiveTimeoutMs, signal }), ended])
  }
}

/** One for the whole page: its breakers outlast the screens. */
export const onlineFacesProvider = provider(
  (watch, container) =>
    new OnlineFaceService(watch(apiClientProvider), () => container.get(sessionScopeProvider).signal),
)
