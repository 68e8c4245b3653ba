/*
 * Rates how sharp a photo is, so that a blurred one can be turned away with a message. The photo
 * is decoded, an area is chosen from the face box or the middle, and its grey levels go to
 * `sharpnessOf`, whose variance is compared with 65. An empty or undecodable photo counts as
 * blurry with score 0, while an area too small to measure, or an error during measuring, counts as
 * not blurry.
 */
import { roundHalfAway } from '@/core/numbers'
import type { FaceBox } from '@/platform/faces'
import type { PictureArea } from '@/platform/pictures'
import { type PictureDevice, sharpnessOf } from './grey-levels'

export interface BlurDetectionResult {
  readonly isBlurry: boolean
  readonly score: number
  readonly threshold: 65
  readonly message: string
}

const SHARP = 65

/** Looks at the face, or at the middle of the photo. Never fails. */
export async function detectBlur(
  { pictures }: PictureDevice,
  photo: Blob,
  faceBox: FaceBox | null = null,
): Promise<BlurDetectionResult> {
  const result = (isBlurry: boolean, score: number, message: string): BlurDetectionResult => ({
    isBlurry,
    score,
    threshold: SHARP,
    message,
  })
  if (photo.size === 0) return result(true, 0, 'File gambar kosong atau tidak valid')
  const picture = await pictures.open(photo)
  if (!picture) return result(true, 0, 'Format gambar tidak dapat didecode')
  try {
    const area = regionOf(faceBox, picture)
    // Wide areas shrink to 240 pixels across with their proportions kept: 832 x 468 becomes 240 x
    // 135.
    const size =
      area.width > 280
        ? { width: 240, height: Math.max(roundHalfAway((area.height * 240) / area.width), 10) }
        : { width: area.width, height: area.height }
    // `sharpnessOf` leaves out the outermost pixels, so below 3 x 3 nothing remains to measure.
    if (size.width < 3 || size.height < 3) {
      return result(false, 75, 'Dimensi ROI terlalu kecil untuk evaluasi')
    }
    const score = sharpnessOf(pictures.greyLevels(picture, size, 'linear', area), size.width, size.height)
    const shown = score.toFixed(1)
    const isBlurry = score < SHARP
    console.debug(`🔍 [BlurDetection] Variance=${shown}, Threshold=65.0, isBlurry=${isBlurry}`)
    return isBlurry
      ? result(true, score, `Foto buram atau kamera goyang (skor: ${shown} < 65.0)`)
      : result(false, score, `Foto tajam dan jelas (skor: ${shown})`)
  } catch (error) {
    console.warn(`⚠️ [BlurDetection] Error evaluating blur: ${error}`)
    // 66 lies just above the limit, so score and `isBlurry` still agree.
    return result(false, 66, `Gagal melakukan deteksi blur: ${error}`)
  } finally {
    picture.close()
  }
}

function regionOf(box: FaceBox | null, { width, height }: ImageBitmap): PictureArea {
  if (!box || box.right <= box.left || box.bottom <= box.top) {
    const middle = { width: roundHalfAway(0.65 * width), height: roundHalfAway(0.65 * height) }
    const [x, y] = [roundHalfAway((width - middle.width) / 2), roundHalfAway((height - middle.height) / 2)]
    return { x, y, ...middle }
  }
  const [faceWidth, faceHeight] = [box.right - box.left, box.bottom - box.top]
  // The face gets a margin of 15% on each side: one from 100 to 300 is read from x 70, 260 wide.
  const [side, above] = [roundHalfAway(0.15 * faceWidth), roundHalfAway(0.15 * faceHeight)]
  const x = Math.max(roundHalfAway(box.left - side), 0)
  const y = Math.max(roundHalfAway(box.top - above), 0)
  const face = {
    x,
    y,
    width: Math.min(roundHalfAway(faceWidth + 2 * side), width - x),
    height: Math.min(roundHalfAway(faceHeight + 2 * above), height - y),
  }
  // If 20 pixels or fewer remain in either direction, the whole picture is judged instead.
  return face.width > 20 && face.height > 20 ? face : { x: 0, y: 0, width, height }
}
