import { crc32, deflateSync } from 'node:zlib'
import type { Student } from './data/students'

type Colour = [red: number, green: number, blue: number]

const size = 160
const backgrounds: Colour[] = [
  [203, 226, 214],
  [240, 224, 196],
  [206, 220, 238],
  [235, 211, 214],
]
const skins: Colour[] = [
  [233, 190, 154],
  [214, 164, 124],
  [190, 138, 100],
]

/** A drawn portrait in place of a photo: a boy with a black cap, a girl with a veil. */
function colourAt(x: number, y: number, girl: boolean, background: Colour, skin: Colour): Colour {
  const within = (centreX: number, centreY: number, width: number, height: number) =>
    ((x - centreX) / width) ** 2 + ((y - centreY) / height) ** 2 <= 1
  const cloth: Colour = girl ? [61, 122, 104] : [250, 250, 246]
  if (!girl && within(0.5, 0.29, 0.17, 0.12) && y < 0.31) return [34, 36, 40]
  if (within(0.5, 0.42, 0.15, 0.19)) return skin
  if (girl && within(0.5, 0.43, 0.23, 0.28)) return cloth
  if (within(0.5, 1.02, 0.36, 0.36)) return cloth
  if (!girl && Math.abs(x - 0.5) < 0.07 && y > 0.5 && y < 0.8) return skin
  return background
}

export function photoOf({ id, gender }: Student): Uint8Array<ArrayBuffer> {
  const number = crc32(id)
  const background = backgrounds[number % backgrounds.length] as Colour
  const skin = skins[number % skins.length] as Colour
  const rows = Buffer.alloc(size * (size * 3 + 1))
  const half = [0.25, 0.75]
  for (let row = 0; row < size; row++)
    for (let column = 0; column < size; column++) {
      const samples = half.flatMap(dy =>
        half.map(dx =>
          colourAt((column + dx) / size, (row + dy) / size, gender === 'Perempuan', background, skin),
        ),
      )
      for (const part of [0, 1, 2] as const)
        rows[row * (size * 3 + 1) + 1 + column * 3 + part] =
          samples.reduce((sum, colour) => sum + colour[part], 0) / samples.length
    }
  return png(rows)
}

function png(rows: Buffer) {
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type, 'latin1'), data])
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
    length.writeUInt32BE(data.length)
    sum.writeUInt32BE(crc32(body))
    return Buffer.concat([length, body, sum])
  }
  const header = Buffer.alloc(13)
  header.writeUInt32BE(size, 0)
  header.writeUInt32BE(size, 4)
  // Eight bits for each of red, green and blue.
  header.set([8, 2], 8)
  return new Uint8Array(
    Buffer.concat([
      Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
      chunk('IHDR', header),
      chunk('IDAT', deflateSync(rows)),
      chunk('IEND', Buffer.alloc(0)),
    ]),
  )
}
