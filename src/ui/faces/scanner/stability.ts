import type { LiveFrameEvaluation } from '@/core/faces'

/** What the person reads while their face is not matched. */
export interface Advice {
  readonly guideState: 'standby' | 'analyzing'
  readonly message: string | null
}

export interface ScannedFace {
  readonly trackingId: number | null
  readonly name: string | null
  /** In milliseconds, as all times here. */
  readonly at: number
}

interface Circumstances {
  readonly now: number
  /** Somebody has asked for this very picture. */
  readonly isManual: boolean
  readonly isBlurry: boolean
  /** Who was recognised last. */
  readonly scanned: ScannedFace | null
}

/** The same student counts once in this time. */
export const REPEAT_MS = 5000
const GAP_MS = 800
const CONFIRMING_GAP_MS = 450
const HIT_KEEPS_MS = 3000

/** Remembers a face from frame to frame: it is matched when it holds still, and not too often. */
export class FaceStability {
  #stableFrames = 0
  #stableId: number | null = null
  #framesWithoutFace = 0
  #lastAttempt = { trackingId: null as number | null, at: Number.NEGATIVE_INFINITY }
  #hit: { readonly serverId: string; readonly at: number } | null = null

  /** True when the frame is worth matching; else what to say, or null to leave the words as they are. */
  checkFaceStability(seen: LiveFrameEvaluation, circumstances: Circumstances): true | Advice | null {
    const { now, isManual, isBlurry, scanned } = circumstances
    const { trackingId, pose } = seen
    if (!seen.faceDetected) {
      this.restart()
      this.#stableId = null
      this.forgetHit()
      return ++this.#framesWithoutFace < 3 ? null : { guideState: 'standby', message: null }
    }
    this.#framesWithoutFace = 0
    const isScanned = scanned?.trackingId === trackingId && now - scanned.at < REPEAT_MS
    if (isScanned && !isManual) {
      this.restart()
      return { guideState: 'standby', message: `✓ ${scanned.name ?? 'Santri'} sudah dipindai` }
    }
    if (!pose?.isPerfect || !seen.inOval) {
      this.restart()
      return analyzing(pose && !pose.isPerfect ? pose.guidance : seen.message)
    }
    if (trackingId !== this.#stableId) {
      this.restart()
      this.#stableId = trackingId
      this.forgetHit()
    }
    if (isManual) return this.#attempt(trackingId, now)
    if (isBlurry) return analyzing('Kamera agak goyang, harap tahan stabil...')
    if (this.#stableFrames++ === 0) return analyzing('Menstabilkan posisi wajah...')
    const gap = this.#isConfirming(now) ? CONFIRMING_GAP_MS : GAP_MS
    const { trackingId: last, at } = this.#lastAttempt
    return trackingId === last && now - at < gap ? null : this.#attempt(trackingId, now)
  }

  /** The face has to hold still anew. */
  restart(): void {
    this.#stableFrames = 0
  }

  /** On the device a student is recognised when two looks agree. True with the second. */
  confirmHit(serverId: string, now: number): boolean {
    const isConfirmed = this.#hit?.serverId === serverId && this.#isConfirming(now)
    this.#hit = isConfirmed ? null : { serverId, at: now }
    return isConfirmed
  }

  forgetHit(): void {
    this.#hit = null
  }

  #isConfirming(now: number): boolean {
    return this.#hit !== null && now - this.#hit.at <= HIT_KEEPS_MS
  }

  #attempt(trackingId: number | null, at: number): true {
    this.#lastAttempt = { trackingId, at }
    return true
  }
}

const analyzing = (message: string): Advice => ({ guideState: 'analyzing', message })
