import { expect, test, vi } from 'vitest'
import { browserFaceEngine } from './faces'

const workers = vi.hoisted(() => ({ running: 0 }))
vi.mock('./face-engine/worker?worker', () => ({
  default: class extends EventTarget {
    constructor() {
      super()
      workers.running++
    }
    postMessage(_question: object, [port]: [MessagePort]) {
      port.postMessage({ result: null })
    }
    terminate() {
      workers.running--
    }
  },
}))

test('the engine gives its memory back a minute after the last face screen, and starts anew', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const engine = browserFaceEngine()
  const screen = new AbortController()
  engine.keepOpen(screen.signal)
  await engine.open()
  vi.advanceTimersByTime(600_000)
  expect(engine.isOpen).toBe(true)

  screen.abort()
  vi.advanceTimersByTime(59_000)
  await engine.embedFace({} as ImageBitmap, null).catch(() => {})
  vi.advanceTimersByTime(59_000)
  expect(engine.isOpen).toBe(true)
  await vi.advanceTimersByTimeAsync(2000)
  expect([engine.isOpen, workers.running]).toEqual([false, 0])

  await engine.open()
  expect([engine.isOpen, workers.running]).toEqual([true, 1])
  vi.useRealTimers()
})
