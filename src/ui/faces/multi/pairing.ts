import { compareByOverlap, faceBoxIoU, type OnlineFaceMatch } from '@/core/faces'
import type { FaceBox } from '@/platform/faces'
import type { PictureSize } from '@/platform/pictures'

const LEAST_OVERLAP = 0.18

/** Finds out which of the faces in a frame each result is about; the photo that was sent may be smaller. */
export function pairByOverlap<F extends { readonly box: FaceBox }>(
  faces: readonly F[],
  frame: PictureSize,
  results: readonly OnlineFaceMatch[],
  photo: PictureSize,
): Map<F, OnlineFaceMatch> {
  const [x, y] = [frame.width / photo.width, frame.height / photo.height]
  const pairs = results
    .flatMap(result => {
      if (!result.box) return []
      const { left, top, right, bottom } = result.box
      const box = { left: left * x, top: top * y, right: right * x, bottom: bottom * y }
      return faces.map(face => ({ face, result, overlap: faceBoxIoU(face.box, box) }))
    })
    .filter(({ overlap }) => overlap >= LEAST_OVERLAP)
    .sort(compareByOverlap)
  const paired = new Map<F, OnlineFaceMatch>()
  const taken = new Set<OnlineFaceMatch>()
  for (const { face, result } of pairs) {
    if (paired.has(face) || taken.has(result)) continue
    paired.set(face, result)
    taken.add(result)
  }
  return paired
}
