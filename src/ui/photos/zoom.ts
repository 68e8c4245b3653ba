const LARGEST = 4

/** How the content lies in its frame: enlarged, and moved away from the middle, in points. */
export interface View {
  readonly scale: number
  readonly x: number
  readonly y: number
}

export interface Place {
  readonly x: number
  readonly y: number
}

export const wholeView: View = { scale: 1, x: 0, y: 0 }

/**
 * Enlarges the content around a point, which stays where it is and is measured from the frame's middle. `moved` is
 * how far a finger has pushed the content. The content never leaves a gap at the frame's edges.
 */
export function zoomView(
  view: View,
  factor: number,
  about: Place,
  frame: { width: number; height: number },
  moved: Place = { x: 0, y: 0 },
): View {
  const scale = Math.min(Math.max(view.scale * factor, 1), LARGEST)
  const shift = (at: number, from: number, by: number, size: number) => {
    const room = ((scale - 1) * size) / 2
    const wanted = at - (at - from) * (scale / view.scale) + by
    return Math.min(Math.max(wanted, -room), room)
  }
  return {
    scale,
    x: shift(about.x, view.x, moved.x, frame.width),
    y: shift(about.y, view.y, moved.y, frame.height),
  }
}
