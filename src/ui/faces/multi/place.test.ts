import { expect, test } from 'vitest'
import { scriptedFace } from '@/platform/faces'
import { pairByOverlap } from './pairing'
import { captionTop, cornerBrackets, mapFaceBoxToView } from './place'
import { evaluateMultiFacePose } from './pose'

const box = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom })

test('a box follows the picture that covers the view, also in a mirror', () => {
  const square = { width: 100, height: 100 }
  expect(mapFaceBoxToView(square, box(10, 0, 60, 50), square, true)).toEqual(box(40, 0, 90, 50))
  const [view, frame] = [
    { width: 400, height: 400 },
    { width: 200, height: 100 },
  ]
  expect(mapFaceBoxToView(view, box(100, 25, 150, 75), frame, false)).toEqual(box(200, 100, 400, 300))
  expect(mapFaceBoxToView(view, box(100, 25, 150, 75), frame, true)).toEqual(box(0, 100, 200, 300))
  expect(mapFaceBoxToView({ width: 0, height: 0 }, box(1, 2, 3, 4), frame, true)).toEqual(box(1, 2, 3, 4))
})

test('brackets fit a small face, and a caption leaves the bar and the results free', () => {
  expect(cornerBrackets(box(0, 0, 30, 20))).toMatch(/^M5\.6\d* 0H0V5\.6/)
  expect(cornerBrackets(box(0, 0, 200, 300))).toMatch(/^M22 0H0V22M178 0H200V22/)
  expect(captionTop(box(0, 150, 50, 200), 24, 360)).toBe(120)
  expect(captionTop(box(0, 149, 50, 200), 24, 360)).toBe(206)
  // Near the camera a face is larger than the view.
  expect(captionTop(box(0, 20, 300, 380), 24, 360)).toBe(260)
})

test.each([
  ['ready', { yaw: 30, pitch: -25, roll: 25 }],
  ['extremeAngle', { yaw: 30.5 }],
  ['extremeAngle', { pitch: -25.5 }],
  ['tooSmall', { box: box(0, 0, 76, 100), leftEyeOpen: 0, rightEyeOpen: 0, yaw: 40 }],
  ['eyesClosed', { leftEyeOpen: 0.1, rightEyeOpen: 0.1 }],
  ['ready', { leftEyeOpen: 0.1 }],
])('a face is %s when it is held like %j', (status, look) => {
  expect(evaluateMultiFacePose(scriptedFace(1, look), 1280)).toBe(status)
})

test('each result belongs to the face that it covers most, and to no other', () => {
  const [near, beside, far] = [
    { box: box(0, 0, 100, 100) },
    { box: box(40, 0, 140, 100) },
    { box: box(500, 0, 600, 100) },
  ]
  const result = (bbox: ReturnType<typeof box> | null) => ({
    box: bbox,
    isMatch: true,
    isAmbiguous: false,
    similarity: 90,
    candidate: null,
  })
  // The photo was half as large as the frame.
  const [first, elsewhere, unplaced] = [result(box(5, 0, 55, 50)), result(box(120, 0, 170, 50)), result(null)]
  const [frame, photo] = [
    { width: 1280, height: 720 },
    { width: 640, height: 360 },
  ]
  const paired = pairByOverlap([beside, near, far], frame, [unplaced, elsewhere, first], photo)
  expect([...paired]).toEqual([[near, first]])
})
