import type { FacePoseEvaluation, FacePoseStatus } from '@/core/faces'

/** What a colour says over a camera's picture, on every face screen. */
export const faceColours = {
  good: '#00E676',
  correctable: '#F59E0B',
  fault: '#EF4444',
  noFace: '#64748B',
  /** A picture is being taken, or the student was recorded before. */
  done: '#38BDF8',
  looking: '#00E5FF',
} as const

const colourOf: Partial<Record<FacePoseStatus, string>> = {
  perfect: faceColours.good,
  noFace: faceColours.noFace,
  multipleFaces: faceColours.fault,
  eyesClosed: faceColours.fault,
}

export function guideColour({ status, isPerfect }: FacePoseEvaluation, capturing: boolean): string {
  if (capturing) return faceColours.done
  return isPerfect ? faceColours.good : (colourOf[status] ?? faceColours.correctable)
}
