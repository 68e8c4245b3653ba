import { expect, test } from 'vitest'
import { wholeView, zoomView } from './zoom'

const frame = { width: 400, height: 300 }
const middle = { x: 0, y: 0 }

test('what lies under the fingers stays there, and the frame stays filled', () => {
  const doubled = zoomView(wholeView, 2, { x: 100, y: -50 }, frame)
  expect(doubled).toEqual({ scale: 2, x: -100, y: 50 })
  expect(zoomView(doubled, 1, middle, frame, { x: -500, y: 10 })).toEqual({ scale: 2, x: -200, y: 60 })
  expect(zoomView(doubled, 9, middle, frame).scale).toBe(4)
  const whole = zoomView(doubled, 0.1, middle, frame)
  expect([whole.scale, Math.abs(whole.x), Math.abs(whole.y)]).toEqual([1, 0, 0])
})
