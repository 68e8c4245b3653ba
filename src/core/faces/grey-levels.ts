/*
 * Measures grey levels for the photo and frame checks: `sharpnessOf` computes how much each pixel
 * differs from its neighbours and hands those values to `spreadOf` for the variance.
 */
import type { Platform } from '@/platform'
import type { PictureArea } from '@/platform/pictures'

export type PictureDevice = Pick<Platform, 'pictures'>

export function spreadOf(values: Float32Array): { mean: number; variance: number } {
  let [sum, squares] = [0, 0]
  for (const value of values) {
    sum += value
    squares += value * value
  }
  const mean = sum / values.length
  // Mean of the squares minus the squared mean: 1 and 3 give 5 - 4 = 1. Rounding could push it
  // just below 0, and a square root of that would be NaN.
  return { mean, variance: Math.max(squares / values.length - mean * mean, 0) }
}

/** The variance of an area's Laplacian, which is small where a picture is blurred. */
export function sharpnessOf(
  grey: Float32Array,
  width: number,
  height: number,
  area: PictureArea = { x: 0, y: 0, width, height },
): number {
  const at = (x: number, y: number) => grey[y * width + x] as number
  // The border is left out because every pixel needs four neighbours.
  const [left, top] = [Math.max(Math.round(area.x), 1), Math.max(Math.round(area.y), 1)]
  const right = Math.min(Math.round(area.x + area.width), width - 1)
  const bottom = Math.min(Math.round(area.y + area.height), height - 1)
  if (right <= left || bottom <= top) return 0
  const bends = new Float32Array((right - left) * (bottom - top))
  let index = 0
  for (let y = top; y < bottom; y++) {
    for (let x = left; x < right; x++) {
      bends[index++] = at(x, y - 1) + at(x, y + 1) + at(x - 1, y) + at(x + 1, y) - 4 * at(x, y)
    }
  }
  return spreadOf(bends).variance
}
