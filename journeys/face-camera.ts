import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import astronaut from './astronaut-face.json' with { type: 'json' }
import type { School } from './fixtures'

/** Somebody before the camera. "other" is no portrait of anybody: the first face, widened until it is a stranger's. */
export interface Standing {
  readonly who?: 'astronaut' | 'other'
  /** The face's middle, as a share of the picture's width from its left; 0.5 unless given. */
  readonly at?: number
  /** The face's width as a share of the picture's height: 0.4 unless given, 0.65 for enrolments. */
  readonly size?: number
  /** Above 0 the head leans to the right of the picture. */
  readonly tilt?: number
}

const portrait = readFileSync(new URL('../src/platform/face-engine/astronaut.jpg', import.meta.url))

/** Gives the page a camera before it loads anything; `show` says who stands there, nobody at first. */
export async function cameraOf(page: Page) {
  await page.context().grantPermissions(['camera'])
  await page.addInitScript(install, `data:image/jpeg;base64,${portrait.toString('base64')}`)
  return {
    show: (...people: Standing[]) =>
      page.evaluate(standing => (window as unknown as { stand: Stand }).stand(standing), people),
  }
}

/** The school knows the astronaut as this student; devices hear of it with their next download. */
export async function enrolAstronaut({ address }: School, studentId: string) {
  const send = async (method: string, path: string, body: object, token = '') => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` }
    const answer = await fetch(`${address}/api/${path}`, { method, headers, body: JSON.stringify(body) })
    if (!answer.ok) throw new Error(`${path}: ${answer.status}`)
    return answer.json()
  }
  const { token } = await send('POST', 'auth/login', { email: 'guru', password: 'demo-selvagra' })
  const face = {
    faceEmbedding: astronaut,
    faceEmbedding192d: astronaut,
    faceModelVersion: 'mobilefacenet-192d',
  }
  await send('PUT', `absensi/face-enrollment/${studentId}`, face, token)
}

type Stand = (people: Standing[]) => void

/** Runs in the page. */
function install(address: string): void {
  const photo = new Image()
  photo.src = address
  let people: Standing[] = []
  Object.assign(window, {
    stand: (next: Standing[]) => {
      people = next
    },
  })

  const paint = (brush: CanvasRenderingContext2D) => {
    brush.resetTransform()
    brush.fillStyle = '#a9b4b0'
    brush.fillRect(0, 0, 1280, 720)
    for (const { who = 'astronaut', at = 0.5, size = 0.4, tilt = 0 } of people) {
      // In the portrait the face is 100 pixels wide, around the point 224, 124.
      const scale = (size * 720) / 100
      brush.resetTransform()
      brush.translate(at * 1280, 345)
      brush.rotate((tilt * Math.PI) / 180)
      brush.scale(who === 'other' ? 1.35 * scale : scale, scale)
      // The head alone, or neighbours would cover each other.
      brush.save()
      brush.beginPath()
      brush.ellipse(0, -8, 74, 92, 0, 0, 7)
      brush.clip()
      brush.filter = who === 'other' ? 'saturate(1.8) brightness(0.75)' : 'none'
      brush.drawImage(photo, -224, -124)
      brush.restore()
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
    return stream
  }
}
