import { faceCameraProvider } from '@/core/camera'
import { platformProvider } from '@/core/device'
import {
  cameraFrameToJpeg,
  cropBiometricSample,
  evaluateLiveFrame,
  type FacePoseEvaluation,
  FaceTracker,
  noFacePose,
  normalizePhoto,
} from '@/core/faces'
import { alwaysOnScreenWhile } from '@/core/screen'
import { type Container, Notifier } from '@/core/state'
import type { CameraStream } from '@/platform/camera'
import type { FaceBox } from '@/platform/faces'
import type { CameraSlot } from '../samples'
import { evaluateEnrollmentPhoto, type ImageClarityEvaluation, isClearEnough } from './clarity'
import { judgeEnrollmentFrame } from './verdict'

export interface CapturedPhoto {
  readonly photo: Blob
  readonly faceBox: FaceBox | null
  readonly clarity: ImageClarityEvaluation
}

/** What the camera's page closes with: the square around the face, as it is stored. */
export type EnrollmentCaptureResult = Pick<CapturedPhoto, 'photo' | 'clarity'>

interface CaptureState {
  readonly stage: 'live' | 'capturing' | 'review' | 'accepted'
  readonly currentEvaluation: FacePoseEvaluation
  readonly livePercentage: number
  /** From 0 to 1. At 1 the photo is taken by itself. */
  readonly holdProgress: number
  /** The photo that is being reviewed. */
  readonly captured: CapturedPhoto | null
}

const LOOK_EVERY_MS = 650
const HOLD_MS = 850
const TICK_MS = 40
/** Some devices never deliver a still. */
const STILL_PATIENCE_MS = 5000
const PHOTO_SIDE = 1600

/** Guides one person until a picture is good enough for their enrolment, and takes it. */
export class EnrollmentCapture extends Notifier<CaptureState> {
  #tracker = new FaceTracker()
  /** The latest frame that was good enough. It is used if the camera gives no still. */
  #held: CapturedPhoto | null = null
  #holdStartedAt: number | null = null
  #ticking: ReturnType<typeof setInterval> | undefined

  constructor(
    container: Container,
    private readonly slot: CameraSlot,
  ) {
    super(container, {
      stage: 'live',
      currentEvaluation: noFacePose,
      livePercentage: 0,
      holdProgress: 0,
      captured: null,
    })
  }

  protected override start(watching: AbortSignal): void {
    this.#tracker = new FaceTracker()
    if (this.state.stage !== 'review') this.#beginAnew()
    alwaysOnScreenWhile(this.container, watching)
    const watch = {
      everyMs: LOOK_EVERY_MS,
      isWanted: () => this.state.stage === 'live',
      look: (frame: ImageBitmap, signal: AbortSignal) => this.#analyzeFrame(frame, signal),
    }
    this.container.get(faceCameraProvider.notifier).watchFrames(watch, watching)
    watching.addEventListener('abort', () => this.#resetStableHold())
  }

  switchCamera(): void {
    if (this.state.stage !== 'live') return
    this.#beginAnew()
    this.#vibration.tap()
    void this.container.get(faceCameraProvider.notifier).switchCamera()
  }

  /** The shutter. False when the picture would be refused. */
  async captureNow(): Promise<boolean> {
    if (this.state.stage !== 'live') return true
    this.#vibration.vibrate(this.#held ? 25 : 45)
    if (!this.#held) return false
    await this.#capture(this.#held)
    return true
  }

  retakePhoto(): void {
    this.#beginAnew()
  }

  /** None when the photo is not good enough. */
  async acceptPhoto(): Promise<EnrollmentCaptureResult | null> {
    const { captured } = this.state
    if (!captured || !isClearEnough(captured.clarity)) {
      this.#vibration.vibrate(200)
      return null
    }
    this.patch({ stage: 'accepted' })
    const { photo, faceBox, clarity } = captured
    return { photo: await cropBiometricSample(this.#platform, photo, faceBox), clarity }
  }

  get #platform() {
    return this.container.get(platformProvider)
  }

  get #vibration() {
    return this.#platform.vibration
  }

  #beginAnew(): void {
    this.#resetStableHold()
    this.patch({ stage: 'live', captured: null, currentEvaluation: noFacePose, livePercentage: 0 })
  }

  async #analyzeFrame(frame: ImageBitmap, signal: AbortSignal): Promise<void> {
    const { isMirrored } = this.container.get(faceCameraProvider)
    const live = await evaluateLiveFrame(this.#platform, frame, {
      tracker: this.#tracker,
      isMirrored,
      farRange: false,
      mayTilt: this.slot === 'slot3',
    })
    const seen = live.face && (await this.#measure(frame, live.face.box))
    if (signal.aborted || this.state.stage !== 'live') return
    const currentEvaluation = seen ? judgeEnrollmentFrame(live, seen.clarity, this.slot) : noFacePose
    this.patch({ currentEvaluation, livePercentage: seen?.clarity.percentage ?? 0 })
    if (seen && currentEvaluation.isPerfect) this.#hold(seen)
    else this.#resetStableHold()
  }

  async #measure(frame: ImageBitmap, faceBox: FaceBox): Promise<CapturedPhoto> {
    const photo = await cameraFrameToJpeg(this.#platform, frame, Math.max(frame.width, frame.height))
    return { photo, faceBox, clarity: await evaluateEnrollmentPhoto(this.#platform, photo, faceBox) }
  }

  #hold(seen: CapturedPhoto): void {
    this.#held = seen
    if (this.#holdStartedAt !== null) return
    this.#holdStartedAt = Date.now()
    this.#vibration.tap()
    this.#ticking = setInterval(() => this.#tick(), TICK_MS)
  }

  #tick(): void {
    const { camera } = this.container.get(faceCameraProvider)
    if (!camera || !this.#held || this.#holdStartedAt === null) {
      this.#resetStableHold()
      return
    }
    const holdProgress = Math.min((Date.now() - this.#holdStartedAt) / HOLD_MS, 1)
    this.patch({ holdProgress })
    if (holdProgress === 1) void this.#capture(this.#held)
  }

  #resetStableHold(): void {
    clearInterval(this.#ticking)
    this.#holdStartedAt = this.#held = null
    if (this.state.holdProgress > 0) this.patch({ holdProgress: 0 })
  }

  async #capture(held: CapturedPhoto): Promise<void> {
    const { camera } = this.container.get(faceCameraProvider)
    this.#resetStableHold()
    if (!camera) return
    this.patch({ stage: 'capturing' })
    const captured = (await this.#takeStill(camera)) ?? held
    if (this.state.stage !== 'capturing') return
    this.#vibration.vibrate(45)
    this.patch({ stage: 'review', captured })
  }

  /** None when the camera gives no still, or nobody is found in it. */
  async #takeStill(camera: CameraStream): Promise<CapturedPhoto | null> {
    try {
      const late = new Promise<null>(resolve => setTimeout(resolve, STILL_PATIENCE_MS, null))
      const still = await Promise.race([camera.takePhoto(), late])
      if (!still) return null
      const photo = await normalizePhoto(this.#platform, still, { quality: 92, maxDimension: PHOTO_SIDE })
      const picture = await this.#platform.pictures.open(photo)
      const faces = picture ? await this.#platform.faceEngine.detectFaces(picture) : []
      picture?.close()
      const [face] = faces
      if (!face) return null
      const clarity = await evaluateEnrollmentPhoto(this.#platform, photo, face.box)
      return { photo, faceBox: face.box, clarity }
    } catch (error) {
      console.warn(`⚠️ [FaceEnrollmentCamera] Fresh capture fallback: ${error}`)
      return null
    }
  }
}
