import { SantriModel } from '@/core/database'
import { checkFrameLighting, DEVICE_MODEL, type FaceTemplate, findBestFaceMatch } from '@/core/faces'
import portrait from '@/platform/face-engine/astronaut.jpg'
import { startEngine } from '@/platform/face-engine/engine'
import { browserPictures } from '@/platform/pictures'

// The engine runs in the page here, because the browser can slow down a page but not its workers.
const engine = await startEngine(() => {})
const pictures = browserPictures()
const photo = await createImageBitmap(await (await fetch(portrait)).blob())

interface Look {
  readonly size?: number
  readonly light?: number
  readonly tilt?: number
}

function frameOf(face: CanvasImageSource, { size = 640, light = 1, tilt = 0 }: Look = {}): ImageBitmap {
  const canvas = new OffscreenCanvas(1280, 720)
  const brush = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
  brush.fillStyle = '#a9b4b0'
  brush.fillRect(0, 0, 1280, 720)
  brush.translate(640, 360)
  brush.rotate((tilt * Math.PI) / 180)
  brush.filter = `brightness(${light})`
  brush.imageSmoothingQuality = 'high'
  brush.drawImage(face, -size / 2, -size / 2, size, size)
  return canvas.transferToImageBitmap()
}

async function embeddingOf(frame: ImageBitmap): Promise<number[] | null> {
  const [face] = await engine.detectFaces(frame, 'frame')
  return face ? engine.embedFace(frame, face) : null
}

function templateOf(nama: string, embedding: number[]): FaceTemplate {
  const values = { serverId: nama, noInduk: nama, nama, kelas: '', kamar: '', status: 'aktif' }
  return { student: SantriModel.create(values), embedding, modelVersion: DEVICE_MODEL }
}

function somebody(): number[] {
  const values = Array.from({ length: 192 }, () => Math.random() - 0.5)
  const length = Math.hypot(...values)
  return values.map(value => value / length)
}
const strangers = Array.from({ length: 2999 }, (_, index) => templateOf(`santri ${index}`, somebody()))

async function time(times: number, work: () => unknown): Promise<number[]> {
  const took: number[] = []
  for (let index = 0; index < times; index++) {
    const start = performance.now()
    await work()
    took.push(performance.now() - start)
  }
  return took
}

/** From a frame to its student among 3,000: milliseconds of each try. */
async function recognise(): Promise<number[]> {
  const frame = frameOf(photo)
  const templates = [...strangers, templateOf('astronaut', (await embeddingOf(frame)) ?? [])]
  return time(60, async () => {
    checkFrameLighting({ pictures }, frame)
    const match = findBestFaceMatch((await embeddingOf(frame)) ?? [], templates)
    if (match?.student.nama !== 'astronaut') throw new Error('The face was not recognised')
  })
}

/** The matcher, and a loop over the same numbers that only adds up. */
async function match(): Promise<[own: number, plain: number]> {
  const probe = somebody()
  const own = await time(200, () => findBestFaceMatch(probe, strangers))
  const plain = await time(200, () => {
    let least = Number.POSITIVE_INFINITY
    for (const { embedding } of strangers) {
      let sum = 0
      for (let at = 0; at < 192; at++) sum += ((probe[at] as number) - (embedding[at] as number)) ** 2
      least = Math.min(least, sum)
    }
    return least
  })
  const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0
  return [median(own), median(plain)]
}

const looks: Record<string, Look> = {
  'as enrolled': {},
  smaller: { size: 400 },
  'far away': { size: 300 },
  darker: { light: 0.55 },
  brighter: { light: 1.5 },
  'tilted by 12°': { tilt: 12 },
  'tilted by 25°': { tilt: -25 },
}

/** Enrols everybody and looks at them again; `others` are small grey pictures, row by row. */
async function tellApart(others: number[][]) {
  const side = Math.sqrt(others[0]?.length ?? 0)
  const faces = [
    photo,
    ...(await Promise.all(
      others.map(levels => {
        const pixels = levels.flatMap(level => [level, level, level, 255])
        return createImageBitmap(new ImageData(new Uint8ClampedArray(pixels), side, side))
      }),
    )),
  ]
  const templates: FaceTemplate[] = []
  for (const [person, face] of faces.entries()) {
    const embedding = await embeddingOf(frameOf(face))
    if (embedding) templates.push(templateOf(String(person), embedding))
  }
  const rows: { look: string; seen: number; missed: number; wrong: number }[] = []
  for (const [look, how] of Object.entries(looks)) {
    const row = { look, seen: 0, missed: 0, wrong: 0 }
    for (const { student } of templates) {
      const embedding = await embeddingOf(frameOf(faces[Number(student.nama)] as ImageBitmap, how))
      const found = embedding && findBestFaceMatch(embedding, templates)
      row.seen++
      if (!found?.isMatch) row.missed++
      else if (found.student !== student) row.wrong++
    }
    rows.push(row)
  }
  return rows
}

Object.assign(window, { bench: { recognise, match, tellApart } })
