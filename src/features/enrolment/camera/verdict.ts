import {
  type FacePoseEvaluation,
  type FacePoseStatus,
  type LiveFrameEvaluation,
  noFacePose,
} from '@/core/faces'
import type { CameraSlot } from '../samples'
import { type ImageClarityEvaluation, isTooBright, isTooDark, LEAST_CLARITY } from './clarity'

/** What the person before the camera should do, or "perfect" if this frame is good enough. */
export function judgeEnrollmentFrame(
  live: LiveFrameEvaluation,
  clarity: ImageClarityEvaluation,
  slot: CameraSlot,
): FacePoseEvaluation {
  const { pose } = live
  if (!live.faceDetected || !pose) return noFacePose
  const verdict = (status: FacePoseStatus, title: string, guidance: string): FacePoseEvaluation => ({
    ...pose,
    status,
    title,
    guidance,
    isPerfect: status === 'perfect',
  })
  const [light, share] = [clarity.brightness.toFixed(0), clarity.percentage.toFixed(0)]
  if (isTooDark(clarity)) {
    return verdict('tooDark', 'Kurang Terang', `Pencahayaan kurang (${light} lux), cari tempat lebih terang`)
  }
  if (isTooBright(clarity)) {
    return verdict('tooBright', 'Terlalu Silau', `Foto silau/backlight (${light}), hindari lampu belakang`)
  }
  if (clarity.isBlurry || clarity.percentage < LEAST_CLARITY) {
    const guidance = `Tahan HP tenang, kamera goyang (${share}% < 65%)...`
    return verdict('blurry', 'Kamera Goyang / Buram', guidance)
  }
  if (!pose.isPerfect) return pose
  if (slot === 'slot2') {
    return verdict('perfect', 'Hadap Depan', `Hadap depan tajam (${share}%)! Tahan...`)
  }
  if (live.inOval && isVariation(live, pose)) {
    return verdict('perfect', 'Variasi Siap', `Variasi & kualitas siap (${share}%)! Tahan...`)
  }
  const guidance = 'Miringkan kepala sedikit (10°-15°) atau senyum'
  return { ...pose, isPerfect: false, title: 'Miringkan Kepala', guidance }
}

/** Turned or tilted a little, or smiling: the second sample should differ from the first. */
function isVariation({ smileDetected }: LiveFrameEvaluation, { yaw, roll }: FacePoseEvaluation): boolean {
  const isWithin = (angle: number, least: number, most: number) =>
    Math.abs(angle) >= least && Math.abs(angle) <= most
  return smileDetected || isWithin(yaw, 7, 25) || isWithin(roll, 6, 20)
}
