import type { DetectedFace } from '@/platform/faces'

export type MultiFacePoseStatus = 'ready' | 'tooSmall' | 'eyesClosed' | 'extremeAngle'

/** What the person should do. */
export const poseLabels: Readonly<Record<MultiFacePoseStatus, string>> = {
  ready: 'Siap',
  tooSmall: 'Mendekat sedikit',
  eyesClosed: 'Buka mata',
  extremeAngle: 'Hadapkan wajah',
}

/** Whether one of several faces can be recognised as it is held. */
export function evaluateMultiFacePose(face: DetectedFace, frameWidth: number): MultiFacePoseStatus {
  const { box, yaw, pitch, roll, leftEyeOpen, rightEyeOpen } = face
  if (frameWidth < 1 || (box.right - box.left) / frameWidth < 0.06) return 'tooSmall'
  if (Math.abs(yaw) > 30 || Math.abs(pitch) > 25 || Math.abs(roll) > 25) return 'extremeAngle'
  return leftEyeOpen < 0.2 && rightEyeOpen < 0.2 ? 'eyesClosed' : 'ready'
}
