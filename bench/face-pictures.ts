import { existsSync, readFileSync } from 'node:fs'

/** A hundred small faces that come with Debian's python3-skimage; too large a set to keep here. */
const FILE = '/usr/lib/python3/dist-packages/skimage/data/lfw_subset.npy'

/** Grey levels, row by row, 25 × 25 each. None when the package is not installed. */
export function readFacePictures(file = process.env.FACES ?? FILE): number[][] {
  if (!existsSync(file)) return []
  const bytes = readFileSync(file)
  const start = 10 + bytes.readUInt16LE(8)
  const isDouble = bytes.toString('latin1', 10, start).includes("'<f8'")
  const size = isDouble ? 8 : 4
  const level = (at: number) => 255 * (isDouble ? bytes.readDoubleLE(at) : bytes.readFloatLE(at))
  return Array.from({ length: 100 }, (_, face) =>
    Array.from({ length: 625 }, (_value, pixel) => level(start + (face * 625 + pixel) * size)),
  )
}
