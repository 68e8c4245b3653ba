import type { FaceBox } from '@/platform/faces'
import type { PictureSize } from '@/platform/pictures'

/** Where a face lies in a view that the frame covers, its middle in the view's middle. */
export function mapFaceBoxToView(
  view: PictureSize,
  box: FaceBox,
  frame: PictureSize,
  isMirrored: boolean,
): FaceBox {
  if (Math.min(view.width, view.height, frame.width, frame.height) <= 0) return box
  const scale = Math.max(view.width / frame.width, view.height / frame.height)
  const x = (at: number) => (view.width - frame.width * scale) / 2 + at * scale
  const y = (at: number) => (view.height - frame.height * scale) / 2 + at * scale
  const [left, right] = [x(box.left), x(box.right)]
  return {
    left: isMirrored ? view.width - right : left,
    top: y(box.top),
    right: isMirrored ? view.width - left : right,
    bottom: y(box.bottom),
  }
}

/** Two short lines at each corner, as the path of an SVG. */
export function cornerBrackets({ left, top, right, bottom }: FaceBox): string {
  const length = Math.min(22, 0.28 * Math.min(right - left, bottom - top))
  return [
    [left, top, length, length],
    [right, top, -length, length],
    [right, bottom, -length, -length],
    [left, bottom, length, -length],
  ]
    .map(([x = 0, y = 0, across = 0, down = 0]) => `M${x + across} ${y}H${x}V${y + down}`)
    .join('')
}

/** At the lower edge of the view lies what the page tells of the last students. */
const RESULTS_HEIGHT = 76

/** The caption stands above its face, unless the controls of the page are there; then below, as far as there is room. */
export function captionTop({ top, bottom }: FaceBox, height: number, viewHeight: number): number {
  const above = top - height - 6
  return above < 120 ? Math.min(bottom + 6, viewHeight - RESULTS_HEIGHT - height) : above
}
