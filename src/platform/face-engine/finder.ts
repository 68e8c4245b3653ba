import {
  type Area,
  anchorsOf,
  type Find,
  faceBoxIoU,
  mergeFaces,
  readFaces,
  squareAround,
  turnOf,
} from './boxes'
import type { Model, Models } from './models'
import { type Picture, pixelsOf } from './pixels'

/** In a camera's frame a badge or a flag may reach 0.6, while faces rarely stay below 0.8. */
const SURE = 0.7

interface Detector {
  readonly model: Model
  readonly size: number
  readonly minCertainty: number
  readonly anchors: ReturnType<typeof anchorsOf>
}

export function createFinder({ fullRange, shortRange }: Models) {
  /** Finds small faces in a whole frame, but is unsure of them and places their boxes roughly. */
  const wide: Detector = {
    model: fullRange,
    size: 192,
    minCertainty: 0.3,
    anchors: anchorsOf([{ cells: 48, each: 1 }]),
  }
  /** Finds faces that fill a good part of the square, and places their boxes well. */
  const near: Detector = {
    model: shortRange,
    size: 128,
    minCertainty: 0.5,
    anchors: anchorsOf([
      { cells: 16, each: 2 },
      { cells: 8, each: 6 },
    ]),
  }

  /** Looks at a tilted head upright. Otherwise its box would be off, and the person taken for somebody else. */
  async function lookCloser(picture: Picture, face: Find): Promise<Find | undefined> {
    const found = await search(near, picture, squareAround(face.box, 2.5, turnOf(face)))
    const [closest] = found.toSorted((a, b) => faceBoxIoU(b.box, face.box) - faceBoxIoU(a.box, face.box))
    return closest && faceBoxIoU(closest.box, face.box) > 0.2 ? closest : undefined
  }

  return async (picture: Picture, kind: 'frame' | 'photo'): Promise<Find[]> => {
    const whole = squareAround({ left: 0, top: 0, right: picture.width, bottom: picture.height })
    const filling = kind === 'photo' ? await search(near, picture, whole) : []
    const rough = filling.length > 0 ? filling : await search(wide, picture, whole)
    const faces: Find[] = []
    for (const first of rough) {
      // A slightly shifted box changes the embedding as much as another person would. Only a second look finds the same
      // box in every picture.
      const second = await lookCloser(picture, first)
      const face = second && (await lookCloser(picture, second))
      if (face && (kind === 'photo' || face.certainty > SURE)) faces.push(face)
    }
    return mergeFaces(faces)
  }
}

async function search(detector: Detector, picture: Picture, area: Area): Promise<Find[]> {
  const { model, size, anchors } = detector
  const pixels = pixelsOf(picture, area, size, value => value / 127.5 - 1)
  const outputs = await model(pixels, 1, size, size, 3)
  const scores = outputs.find(output => output.length === anchors.length)
  const values = outputs.find(output => output !== scores)
  if (!scores || !values) throw new Error('The face detector gave an unknown answer.')
  return mergeFaces(readFaces(values, scores, detector, area))
}
