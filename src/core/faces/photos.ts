import { dataUriOf, fitted } from '@/core/media'
import { roundHalfAway } from '@/core/numbers'
import type { FaceBox } from '@/platform/faces'
import type { PictureArea, PictureSize } from '@/platform/pictures'
import type { PictureDevice } from './grey-levels'
import { isTurned } from './orientation'

/** Photos below this size are not compressed again. */
const LIGHT = 120 * 1024

/** A camera's frame as a photo, its longer side at most `maxDimension`. */
export const cameraFrameToJpeg = ({ pictures }: PictureDevice, frame: ImageBitmap, maxDimension = 960) =>
  pictures.toJpeg(frame, fitted(frame, maxDimension), 84)

/** Turns a photo upright and limits its size. A photo that needs neither, or is no picture, comes back unchanged. */
export async function normalizePhoto(
  { pictures }: PictureDevice,
  photo: Blob,
  { quality = 80, maxDimension = 640 } = {},
): Promise<Blob> {
  return rewritten(photo, pictures, async picture => {
    const isLarge = Math.max(picture.width, picture.height) > maxDimension
    if (!isLarge && photo.size < LIGHT && !isTurned(await photo.arrayBuffer())) return photo
    return pictures.toJpeg(picture, fitted(picture, maxDimension), quality)
  })
}

/** For matching, and for the online face service. */
export const normalizePhotoHighRes = (device: PictureDevice, photo: Blob) =>
  normalizePhoto(device, photo, { quality: 84, maxDimension: 960 })

/** Brings a photo to exactly this size. What is no picture comes back as it was. */
export function compressFaceImage(
  { pictures }: PictureDevice,
  photo: Blob,
  { width = 200, height = 200, quality = 65 } = {},
): Promise<Blob> {
  return rewritten(photo, pictures, picture => pictures.toJpeg(picture, { width, height }, quality))
}

/** The square around a face that enrolment stores, 640 pixels wide; without a face, around the middle. */
export function cropBiometricSample(
  { pictures }: PictureDevice,
  photo: Blob,
  faceBox: FaceBox | null,
): Promise<Blob> {
  return rewritten(photo, pictures, async picture => {
    const area = sampleArea(faceBox, picture)
    if (area.width <= 20) return photo
    return pictures.toJpeg(picture, { width: 640, height: 640 }, 85, area)
  })
}

function sampleArea(faceBox: FaceBox | null, { width, height }: PictureSize): PictureArea {
  const isFace = faceBox && faceBox.right - faceBox.left > 20 && faceBox.bottom - faceBox.top > 20
  const box = isFace
    ? faceBox
    : { left: 0.15 * width, top: 0.15 * height, right: 0.85 * width, bottom: 0.85 * height }
  const [boxWidth, boxHeight] = [box.right - box.left, box.bottom - box.top]
  const side = Math.min(Math.max(boxWidth, boxHeight) / 0.8, width, height)
  const square = roundHalfAway(side)
  /** At an edge the square is moved, not cut off. */
  const within = (start: number, room: number) =>
    Math.max(Math.min(Math.max(roundHalfAway(start), 0), room - square), 0)
  return {
    x: within(box.left + boxWidth / 2 - side / 2, width),
    y: within(box.top + boxHeight / 2 - 0.04 * boxHeight - side / 2, height),
    width: square,
    height: square,
  }
}

/** One person's face out of a frame that may show several, as small as records keep it. */
export async function faceSnapshot(
  { pictures }: PictureDevice,
  frame: ImageBitmap,
  { left, top, right, bottom }: FaceBox,
): Promise<string> {
  const side = 1.5 * Math.max(right - left, bottom - top)
  const area = { x: (left + right - side) / 2, y: (top + bottom - side) / 2, width: side, height: side }
  return dataUriOf(await pictures.toJpeg(frame, { width: 200, height: 200 }, 65, area))
}

async function rewritten(
  photo: Blob,
  pictures: PictureDevice['pictures'],
  write: (picture: ImageBitmap) => Promise<Blob>,
): Promise<Blob> {
  const picture = photo.size > 0 ? await pictures.open(photo) : null
  if (!picture) return photo
  try {
    return await write(picture)
  } catch (error) {
    console.warn(`⚠️ [FaceRecognition] Gagal mengolah foto: ${error}`)
    return photo
  } finally {
    picture.close()
  }
}
