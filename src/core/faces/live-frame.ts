import type { Platform } from '@/platform'
import type { DetectedFace } from '@/platform/faces'
import {
  countLargeFaces,
  countSignificantFaces,
  evaluateFacePose,
  evaluatePoseRelaxed,
  evaluateTiltedPose,
  type FacePoseEvaluation,
  type ShownFrame,
} from './pose'
import type { FaceTracker } from './tracking'

/** The verdict on one picture of the camera. */
export interface LiveFrameEvaluation {
  readonly faceDetected: boolean
  readonly faceCount: number
  /** The largest face lies in the guide's oval, and is large enough. */
  readonly inOval: boolean
  /** Only changes the message: nobody has to pass this to be recognised. */
  readonly livenessPassed: boolean
  readonly blinkDetected: boolean
  readonly smileDetected: boolean
  /** The guidance or status line to show. */
  readonly message: string
  /** The largest face: `embedFace` takes it as it is. */
  readonly face: DetectedFace | null
  readonly pose: FacePoseEvaluation | null
  readonly trackingId: number | null
}

interface Watched {
  readonly tracker: FaceTracker
  /** Whether the person sees themselves as in a mirror. */
  readonly isMirrored: boolean
  /** For a queue at a desk: the face may be smaller, less centred and more turned than for enrolment. */
  readonly farRange: boolean
  /** A leaning head is no fault. */
  readonly mayTilt?: boolean
}

const noFace = (message: string): LiveFrameEvaluation => ({
  faceDetected: false,
  faceCount: 0,
  inOval: false,
  livenessPassed: false,
  blinkDetected: false,
  smileDetected: false,
  message,
  face: null,
  pose: null,
  trackingId: null,
})

/** Never fails. While the engine is not ready there is no face. */
export async function evaluateLiveFrame(
  { faceEngine }: Pick<Platform, 'faceEngine'>,
  frame: ImageBitmap,
  { tracker, isMirrored, farRange, mayTilt = false }: Watched,
): Promise<LiveFrameEvaluation> {
  if (!faceEngine.isOpen) return noFace('Menyiapkan sensor pendeteksi wajah...')
  try {
    const faces = tracker.follow(await faceEngine.detectFaces(frame))
    const { width, height } = frame
    return judge(faces, { width, height, isMirrored }, farRange, mayTilt)
  } catch (error) {
    console.warn(`⚠️ [FaceRecognition] Evaluasi live frame error: ${error}`)
    return noFace('Arahkan wajah ke dalam garis oval')
  }
}

function judge(
  faces: readonly (DetectedFace & { trackingId: number })[],
  frame: ShownFrame,
  farRange: boolean,
  mayTilt: boolean,
): LiveFrameEvaluation {
  const [face] = faces
  if (!face) return noFace('Posisikan wajah tepat di dalam garis oval')
  const boxes = faces.map(({ box }) => box)
  const pose = farRange
    ? evaluatePoseRelaxed(face, countSignificantFaces(boxes), frame)
    : (mayTilt ? evaluateTiltedPose : evaluateFacePose)(face, countLargeFaces(boxes, frame.width), frame)
  const blinkDetected = isBlink(face)
  const smileDetected = face.smileProbability >= 0.35
  const livenessPassed = farRange || blinkDetected || smileDetected
  return {
    faceDetected: true,
    faceCount: faces.length,
    inOval: isInOval(face, frame, farRange),
    livenessPassed,
    blinkDetected,
    smileDetected,
    message: pose.isPerfect ? readyMessage(farRange, smileDetected, livenessPassed) : pose.guidance,
    face,
    pose,
    trackingId: face.trackingId,
  }
}

/** Both eyes shut, or one of them while the other is open. */
function isBlink({ leftEyeOpen, rightEyeOpen }: DetectedFace): boolean {
  const [less, more] = [Math.min(leftEyeOpen, rightEyeOpen), Math.max(leftEyeOpen, rightEyeOpen)]
  return more < 0.4 || (less < 0.35 && more > 0.5)
}

function isInOval({ box }: DetectedFace, { width, height }: ShownFrame, farRange: boolean): boolean {
  const [side, bottom, least] = farRange ? [0.2, 0.78, 0.16] : [0.15, 0.85, 0.15]
  const [x, y] = [(box.left + box.right) / 2 / width, (box.top + box.bottom) / 2 / height]
  const isLarge = box.right - box.left >= least * Math.min(width, height)
  return isLarge && x > side && x < 1 - side && y > 0.15 && y < bottom
}

function readyMessage(farRange: boolean, isSmiling: boolean, livenessPassed: boolean): string {
  if (farRange) return 'Tahan posisi sebentar...'
  if (!livenessPassed) return 'Kedipkan mata atau tersenyum untuk verifikasi'
  return isSmiling ? 'Senyum terdeteksi! Memverifikasi...' : 'Kedipan mata terdeteksi! Memverifikasi...'
}
