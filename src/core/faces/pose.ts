import type { DetectedFace, FaceBox } from '@/platform/faces'

export type FacePoseStatus =
  | 'noFace'
  | 'multipleFaces'
  | 'tooFar'
  | 'tooClose'
  | 'offCenterLeft'
  | 'offCenterRight'
  | 'offCenterUp'
  | 'offCenterDown'
  | 'tiltedClockwise'
  | 'tiltedCounterClockwise'
  | 'pitchDown'
  | 'pitchUp'
  | 'yawLeft'
  | 'yawRight'
  | 'eyesClosed'
  | 'blurry'
  | 'tooDark'
  | 'tooBright'
  | 'perfect'

/** How a face is held before the camera. Left, right and the angles are those that the person sees. */
export interface FacePoseEvaluation {
  readonly status: FacePoseStatus
  /** What the person should do. */
  readonly guidance: string
  readonly title: string
  readonly isPerfect: boolean
  readonly roll: number
  readonly pitch: number
  readonly yaw: number
  /** In the picture's pixels, not mirrored. */
  readonly faceBox: FaceBox | null
  /** The face's width beside the shorter side of the picture. */
  readonly sizeRatio: number
  readonly centerX: number
  readonly centerY: number
}

/** A picture as the person sees it: a camera that faces them is shown mirrored. */
export interface ShownFrame {
  readonly width: number
  readonly height: number
  readonly isMirrored: boolean
}

/** For enrolment: the face fills the oval and looks straight ahead. */
const nearLimits = {
  minSizeRatio: 0.6,
  maxSizeRatio: 0.88,
  minCenterX: 0.35,
  maxCenterX: 0.65,
  minCenterY: 0.28,
  maxCenterY: 0.68,
  maxRoll: 8,
  minPitch: -10,
  maxPitch: 12,
  maxYaw: 12,
  eyesClosedBelow: 0.25,
  tooFarGuidance: 'Dekatkan wajah ke oval (isi ~80% frame)',
}

/** For the queue at a desk. */
const farLimits: typeof nearLimits = {
  minSizeRatio: 0.16,
  maxSizeRatio: 0.85,
  minCenterX: 0.25,
  maxCenterX: 0.75,
  minCenterY: 0.2,
  maxCenterY: 0.72,
  maxRoll: 15,
  minPitch: -16,
  maxPitch: 16,
  maxYaw: 18,
  eyesClosedBelow: 0.3,
  tooFarGuidance: 'Mendekat sedikit ke kamera',
}

export const noFacePose: FacePoseEvaluation = {
  status: 'noFace',
  guidance: 'Posisikan wajah tepat di dalam garis oval',
  title: 'Wajah Tidak Terdeteksi',
  isPerfect: false,
  roll: 0,
  pitch: 0,
  yaw: 0,
  faceBox: null,
  sizeRatio: 0,
  centerX: 0.5,
  centerY: 0.5,
}

export function evaluateFacePose(
  face: DetectedFace | undefined,
  faceCount: number,
  frame: ShownFrame,
  limits = nearLimits,
): FacePoseEvaluation {
  if (!face || faceCount < 1) return noFacePose
  if (faceCount > 1) {
    return {
      ...noFacePose,
      status: 'multipleFaces',
      guidance: `Terdeteksi ${faceCount} orang. Pastikan hanya 1 wajah santri`,
      title: 'Wajah Ganda',
      faceBox: face.box,
    }
  }
  const { left, top, right, bottom } = face.box
  const side = frame.isMirrored ? -1 : 1
  const held = {
    roll: side * face.roll,
    pitch: face.pitch,
    yaw: side * face.yaw,
    faceBox: face.box,
    sizeRatio: (right - left) / Math.min(frame.width, frame.height),
    centerX: 0.5 + side * ((left + right) / 2 / frame.width - 0.5),
    centerY: (top + bottom) / 2 / frame.height,
  }
  const areEyesClosed = Math.max(face.leftEyeOpen, face.rightEyeOpen) < limits.eyesClosedBelow
  const [status, guidance, title] = judge(held, areEyesClosed, limits)
  return { status, guidance, title, isPerfect: status === 'perfect', ...held }
}

/** For the one photo of an enrolment that should differ from the others. */
export const evaluateTiltedPose = (face: DetectedFace | undefined, faceCount: number, frame: ShownFrame) =>
  evaluateFacePose(face, faceCount, frame, { ...nearLimits, maxRoll: 20 })

export const evaluatePoseRelaxed = (face: DetectedFace | undefined, faceCount: number, frame: ShownFrame) =>
  evaluateFacePose(face, faceCount, frame, farLimits)

type Held = Pick<FacePoseEvaluation, 'roll' | 'pitch' | 'yaw' | 'sizeRatio' | 'centerX' | 'centerY'>
type Verdict = [status: FacePoseStatus, guidance: string, title: string]

function judge(held: Held, areEyesClosed: boolean, limits: typeof nearLimits): Verdict {
  const { roll, pitch, yaw, sizeRatio, centerX, centerY } = held
  if (sizeRatio < limits.minSizeRatio) return ['tooFar', limits.tooFarGuidance, 'Terlalu Jauh']
  if (sizeRatio > limits.maxSizeRatio) {
    return ['tooClose', 'Mundur sedikit dari kamera (terlalu dekat)', 'Terlalu Dekat']
  }
  if (centerX < limits.minCenterX) {
    return ['offCenterLeft', 'Geser wajah perlahan ke kanan', 'Terlalu ke Kiri']
  }
  if (centerX > limits.maxCenterX) {
    return ['offCenterRight', 'Geser wajah perlahan ke kiri', 'Terlalu ke Kanan']
  }
  if (centerY < limits.minCenterY) return ['offCenterUp', 'Turunkan posisi kamera / wajah', 'Terlalu ke Atas']
  if (centerY > limits.maxCenterY) {
    return ['offCenterDown', 'Naikkan posisi kamera / wajah', 'Terlalu ke Bawah']
  }
  if (roll > limits.maxRoll) {
    return ['tiltedClockwise', 'Tegakkan kepala (miring ke kanan)', 'Kepala Miring']
  }
  if (roll < -limits.maxRoll) {
    return ['tiltedCounterClockwise', 'Tegakkan kepala (miring ke kiri)', 'Kepala Miring']
  }
  if (pitch < limits.minPitch) return ['pitchDown', 'Angkat dagu, tegakkan pandangan', 'Wajah Menunduk']
  if (pitch > limits.maxPitch) return ['pitchUp', 'Turunkan dagu, hadap lurus', 'Wajah Mendongak']
  if (yaw < -limits.maxYaw) return ['yawLeft', 'Hadapkan wajah lurus ke depan', 'Menoleh ke Kiri']
  if (yaw > limits.maxYaw) return ['yawRight', 'Hadapkan wajah lurus ke depan', 'Menoleh ke Kanan']
  if (areEyesClosed) return ['eyesClosed', 'Buka mata dan pandang lurus kamera', 'Mata Terpejam']
  return ['perfect', 'Posisi sempurna! Tahan sebentar...', 'Posisi Sempurna']
}

const widthOf = ({ left, right }: FaceBox) => right - left

/** People in the background don't count. */
export function countLargeFaces(boxes: readonly FaceBox[], frameWidth: number): number {
  const large = boxes.filter(box => widthOf(box) >= 0.15 * frameWidth).length
  return Math.min(boxes.length, Math.max(large, 1))
}

/** Those who stand about as near as the nearest. */
export function countSignificantFaces(boxes: readonly FaceBox[]): number {
  const widest = Math.max(...boxes.map(widthOf))
  return boxes.filter(box => widthOf(box) >= 0.65 * widest).length
}
