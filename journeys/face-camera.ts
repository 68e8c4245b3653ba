import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from '@playwright/test'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'
import astronaut from './astronaut-face.json' with { type: 'json' }
import { expect, type School } from './fixtures'
import others from './queue-faces.json' with { type: 'json' }

/**
 * How wide the face of the portrait is drawn, and how long its eyes, nose, mouth and chin. Distorted enough, it is
 * another person for the engine, so nobody else's portrait is needed.
 */
type Shape = readonly number[]

/** The first look at a face downloads the engine and starts it. */
export const untilEngineRuns = { timeout: 180_000 }

const qrWriter = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm')
prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(readFileSync(qrWriter)).buffer } })

/** Somebody before the camera. "other" is nobody whom the school knows. */
export interface Standing {
  readonly who?: 'astronaut' | 'other' | Shape
  /** The face's middle, as a share of the picture's width from its left; 0.5 unless given. */
  readonly at?: number
  /** The face's width as a share of the picture's height: 0.4 unless given, 0.65 for enrolments. */
  readonly size?: number
  /** Above 0 the head leans to the right of the picture. */
  readonly tilt?: number
  /** The demo school's face service recognises people by this code. */
  readonly badge?: Badge
}

/** A QR code: 0 where it is black. */
interface Badge {
  readonly width: number
  readonly data: readonly number[]
}

interface Queue {
  /** How long the place is empty until the next one steps into it. */
  readonly gapMs?: number
  readonly withBadges?: boolean
}

const ahmad = { id: 'siswa-1', name: 'Ahmad Fauzan', shape: [1, 1, 1, 1, 1], embedding: astronaut }
/** Students who come one after the other. */
export const queue = [ahmad, ...others]

const portrait = readFileSync(new URL('../src/platform/face-engine/astronaut.jpg', import.meta.url))

/** Gives the page a camera before it loads anything; `show` says who stands there, nobody at first. */
export async function cameraOf(page: Page) {
  await page.context().grantPermissions(['camera'])
  await page.addInitScript(install, `data:image/jpeg;base64,${portrait.toString('base64')}`)
  return {
    /** The camera's cable slips out and is put in again at once. */
    slip: () => page.evaluate(() => (window as unknown as Watched).slip()),
    show: (...people: Standing[]) =>
      page.evaluate(standing => (window as unknown as { stand: Stand }).stand(standing), people),
    /**
     * Lets the queue pass, in which everybody stays for three seconds. Gives the last name that each of them could
     * read in the elements that `words` selects.
     */
    hurry: async (words: string, { gapMs = 400, withBadges = false }: Queue = {}) => {
      const students = withBadges ? await Promise.all(queue.map(withBadge)) : queue
      return page.evaluate(hurry, { students, words, gapMs })
    },
  }
}

async function withBadge<S extends { readonly id: string }>(student: S): Promise<S & { badge: Badge }> {
  const { symbol } = await writeBarcode(student.id, { format: 'QRCode' })
  return { ...student, badge: { width: symbol.width, data: [...symbol.data] } }
}

/** Makes the queue's faces known to all devices, except those of `others`. */
export const enrolQueue = (school: School, others: readonly string[] = []) =>
  Promise.all(
    queue.filter(({ id }) => !others.includes(id)).map(({ id, embedding }) => enrol(school, id, embedding)),
  )

/** Leaves two of the queue to the school's face service, which is slow to answer. */
export async function enrolForSlowService(school: School, service: 'face-verify' | 'face-verify-multi') {
  await enrolQueue(school, ['siswa-4', 'siswa-7'])
  await school.fault({ path: `absensi/${service}`, kind: 'late', times: 1000, delayMs: 2500 })
}

/** Whoever has read no name may be counted later, but nobody may read the name of somebody else. */
export const isReadByNobodyElse = (read: readonly (string | undefined)[]) =>
  expect(read.map((name, place) => name ?? queue[place]?.name)).toEqual(queue.map(({ name }) => name))

/** The students whose attendance has arrived at the school, each as often as it was sent. */
export async function countedAt(school: School): Promise<string[]> {
  const uploads = await school.received('absensi/sync')
  return uploads
    .flatMap(({ body }) => (body as { absensiList: { siswaId: string }[] }).absensiList)
    .map(({ siswaId }) => siswaId)
    .sort()
}

/** The school knows the astronaut as this student; devices hear of it with their next download. */
export const enrolAstronaut = (school: School, studentId: string) => enrol(school, studentId, astronaut)

async function enrol({ address }: School, studentId: string, embedding: readonly number[]) {
  const send = async (method: string, path: string, body: object, token = '') => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` }
    const answer = await fetch(`${address}/api/${path}`, { method, headers, body: JSON.stringify(body) })
    if (!answer.ok) throw new Error(`${path}: ${answer.status}`)
    return answer.json()
  }
  const { token } = await send('POST', 'auth/login', { email: 'guru', password: 'demo-selvagra' })
  const face = {
    faceEmbedding: embedding,
    faceEmbedding192d: embedding,
    faceModelVersion: 'mobilefacenet-192d',
  }
  await send('PUT', `absensi/face-enrollment/${studentId}`, face, token)
}

type Stand = (people: Standing[]) => void
interface Watched {
  stand: Stand
  slip: () => void
  /** How many pictures the device has taken. */
  looks: number
}

interface Hurry {
  readonly students: readonly { name: string; shape: Shape; badge?: Badge }[]
  readonly words: string
  readonly gapMs: number
}

/** Runs in the page. */
async function hurry({ students, words, gapMs }: Hurry) {
  const camera = window as unknown as Watched
  const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
  const read: (string | undefined)[] = []
  let before: string | undefined
  for (const { name, shape, badge } of students) {
    let last: string | undefined
    let shown: string | undefined
    const [start, looks] = [performance.now(), camera.looks]
    camera.stand([{ who: shape, badge }])
    // A slow device takes fewer pictures in three seconds, so everybody stays until there were enough: some until the
    // head holds still, some for the pause between the two that decide, and one to show the name.
    while (performance.now() - start < 3000 || camera.looks - looks < 10) {
      await pause(50)
      const visible = [...document.querySelectorAll(words)].filter(each => each.checkVisibility())
      const text = visible.map(each => each.textContent).join()
      shown = students.find(each => text.includes(each.name))?.name
      // At first the name of the previous person may still be shown, but it must not be the last one.
      if (shown !== before) last = shown ?? last
    }
    read.push(last ?? shown)
    before = name
    if (gapMs === 0) continue
    camera.stand([])
    await pause(gapMs)
  }
  camera.stand([])
  return read
}

/** Runs in the page. */
function install(address: string): void {
  const photo = new Image()
  photo.src = address
  let people: Standing[] = []
  const watched: Watched = {
    stand: next => {
      people = next
    },
    slip: () => {},
    looks: 0,
  }
  Object.assign(window, watched)
  const take = window.createImageBitmap
  window.createImageBitmap = (...picture: unknown[]) => {
    if (picture[0] instanceof HTMLVideoElement) (window as unknown as Watched).looks++
    return Reflect.apply(take, window, picture)
  }

  /** Band by band, from the hair to the throat. */
  const drawFace = (brush: CanvasRenderingContext2D, [width = 1, ...heights]: Shape) => {
    const edges = [-124, -45, -12, 14, 32, 140]
    // The eyes keep their place.
    let top = -91 - 33 * (heights[0] ?? 1)
    for (const [band, from] of edges.slice(0, -1).entries()) {
      const height = (edges[band + 1] as number) - from
      const drawn = height * (heights[band - 1] ?? 1)
      const place = [-224 * width, top, photo.width * width, drawn + 0.5] as const
      brush.drawImage(photo, 0, 124 + from, photo.width, height, ...place)
      top += drawn
    }
  }

  /** Below the chin, on white. */
  const drawBadge = (brush: CanvasRenderingContext2D, { width, data }: Badge) => {
    const dot = 36 / width
    brush.fillStyle = '#fff'
    brush.fillRect(-18 - 2 * dot, 88 - 2 * dot, 36 + 4 * dot, 36 + 4 * dot)
    brush.fillStyle = '#000'
    for (const [index, level] of data.entries()) {
      if (level > 0) continue
      brush.fillRect((index % width) * dot - 18, Math.floor(index / width) * dot + 88, dot + 0.05, dot + 0.05)
    }
  }

  const paint = (brush: CanvasRenderingContext2D) => {
    brush.resetTransform()
    brush.fillStyle = '#a9b4b0'
    brush.fillRect(0, 0, 1280, 720)
    for (const { who = 'astronaut', at = 0.5, size = 0.4, tilt = 0, badge } of people) {
      // In the portrait the face is 100 pixels wide, around the point 224, 124.
      const scale = (size * 720) / 100
      brush.resetTransform()
      brush.translate(at * 1280, 345)
      brush.rotate((tilt * Math.PI) / 180)
      brush.scale(who === 'other' ? 1.35 * scale : scale, scale)
      // Draws only the head, or neighbours would cover each other.
      brush.save()
      brush.beginPath()
      brush.ellipse(0, -8, 74, 92, 0, 0, 7)
      brush.clip()
      brush.filter = who === 'other' ? 'saturate(1.8) brightness(0.75)' : 'none'
      if (typeof who === 'string') brush.drawImage(photo, -224, -124)
      else drawFace(brush, who)
      brush.restore()
      if (badge) drawBadge(brush, badge)
    }
  }

  navigator.mediaDevices.getUserMedia = async () => {
    const canvas = document.createElement('canvas')
    canvas.width = 1280
    canvas.height = 720
    const brush = canvas.getContext('2d') as CanvasRenderingContext2D
    const stream = canvas.captureStream(10)
    const drawing = setInterval(() => {
      if (stream.active) paint(brush)
      else clearInterval(drawing)
    }, 100)
    paint(brush)
    Object.assign(window, {
      slip: () => {
        for (const track of stream.getTracks()) {
          track.stop()
          track.dispatchEvent(new Event('ended'))
        }
      },
    })
    return stream
  }
}
