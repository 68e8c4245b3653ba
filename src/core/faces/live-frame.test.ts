/*
 * Feeds scripted faces and grey levels to the live camera checks and compares the status, message
 * or tracking number that comes back. Most cases go through `see`, which builds an engine that
 * reports the given faces and evaluates a single frame. The last two tests call the lighting check
 * and the tracker directly, without an engine.
 */
import { expect, test } from 'vitest'
import { type DetectedFace, scriptedFace } from '@/platform/faces'
import { scriptedFaceEngine, scriptedPictures } from '@/platform/scripted'
import { checkFrameLighting } from './frame-lighting'
import { evaluateLiveFrame } from './live-frame'
import { FaceTracker } from './tracking'

/**
 * A bare size is enough here, since the scripted engine and pictures supply what would be read
 * from the pixels.
 */
const frame = { width: 1280, height: 720 } as ImageBitmap
/**
 * Boxes are square: `boxOf(640, 340, 500)` reaches from 390 to 890 across and from 90 to 590 down.
 */
const boxOf = (centerX: number, centerY: number, width: number) => ({
  left: centerX - width / 2,
  right: centerX + width / 2,
  top: centerY - width / 2,
  bottom: centerY + width / 2,
})

/**
 * Each entry of `looks` is one person in the frame. The tracker is new for every call, so no
 * result depends on an earlier frame.
 */
function see(looks: Partial<DetectedFace>[], { farRange = false, isMirrored = false } = {}) {
  const faceEngine = scriptedFaceEngine(...looks.map((look, person) => scriptedFace(person, look)))
  return evaluateLiveFrame({ faceEngine }, frame, { tracker: new FaceTracker(), farRange, isMirrored })
}

// Each look is judged twice, near and at far range, which forgives more. A face 200 pixels off the
// centre is refused only near, while the small one, 390 pixels off, is refused in both, for
// different reasons. A roll of 8 still passes near and 8.1 does not. Shut eyes matter at far range
// only, because near a blink is asked for.
test.each<[what: string, look: Partial<DetectedFace>, near: string, far: string]>([
  ['straight', {}, 'perfect', 'perfect'],
  ['small and aside', { box: boxOf(250, 340, 360) }, 'tooFar', 'offCenterLeft'],
  ['very near', { box: boxOf(640, 340, 640) }, 'tooClose', 'tooClose'],
  ['on the left', { box: boxOf(440, 340, 500) }, 'offCenterLeft', 'perfect'],
  ['on the right', { box: boxOf(840, 340, 500) }, 'offCenterRight', 'perfect'],
  ['high', { box: boxOf(640, 190, 500) }, 'offCenterUp', 'perfect'],
  ['low', { box: boxOf(640, 500, 500) }, 'offCenterDown', 'perfect'],
  ['tilted by 8 degrees', { roll: 8 }, 'perfect', 'perfect'],
  ['tilted a little more', { roll: 8.1 }, 'tiltedClockwise', 'perfect'],
  ['tilted the other way', { roll: -16 }, 'tiltedCounterClockwise', 'tiltedCounterClockwise'],
  ['chin down', { pitch: -11 }, 'pitchDown', 'perfect'],
  ['chin up', { pitch: 17 }, 'pitchUp', 'pitchUp'],
  ['turned left', { yaw: -13 }, 'yawLeft', 'perfect'],
  ['turned right', { yaw: 19 }, 'yawRight', 'yawRight'],
  ['eyes shut', { leftEyeOpen: 0.1, rightEyeOpen: 0.27 }, 'perfect', 'eyesClosed'],
])('a face %s', async (_what, look, near, far) => {
  expect((await see([look])).pose?.status).toBe(near)
  expect((await see([look], { farRange: true })).pose?.status).toBe(far)
})

// The same kinds of look as in the table give the opposite side once the picture is mirrored: the
// box around 440 is now on the right.
test('left and right are those of the mirror in which people see themselves', async () => {
  const mirror = { isMirrored: true }
  expect((await see([{ box: boxOf(440, 340, 500) }], mirror)).pose?.status).toBe('offCenterRight')
  expect((await see([{ roll: 12 }], mirror)).pose?.status).toBe('tiltedCounterClockwise')
  expect((await see([{ yaw: 15 }], mirror)).pose?.status).toBe('yawLeft')
})

test('a blink or a smile changes the message only', async () => {
  const message = async (look: Partial<DetectedFace>) => (await see([look])).message
  expect(await message({})).toBe('Kedipkan mata atau tersenyum untuk verifikasi')
  expect(await message({ smileProbability: 0.35 })).toBe('Senyum terdeteksi! Memverifikasi...')
  expect(await message({ leftEyeOpen: 0.3 })).toBe('Kedipan mata terdeteksi! Memverifikasi...')
  // A pose that needs correcting takes the place of the request to blink or smile.
  expect(await message({ roll: 20 })).toBe('Tegakkan kepala (miring ke kanan)')
  expect((await see([{}], { farRange: true })).message).toBe('Tahan posisi sebentar...')
})

// Near, a second face 200 wide counts as another person and one of 180 does not. At far range even
// 300 is ignored.
test('people in the background are no second face', async () => {
  const other = (width: number) => ({ box: boxOf(1100, 300, width) })
  const both = await see([{}, other(200)])
  expect(both).toMatchObject({ faceCount: 2, pose: { status: 'multipleFaces' } })
  expect(both.message).toBe('Terdeteksi 2 orang. Pastikan hanya 1 wajah santri')
  expect((await see([{}, other(180)])).pose?.status).toBe('perfect')
  expect((await see([{}, other(300)], { farRange: true })).pose?.status).toBe('perfect')
})

test('without a face, or without the engine, it says so', async () => {
  expect(await see([])).toMatchObject({
    faceDetected: false,
    message: 'Posisikan wajah tepat di dalam garis oval',
  })
  const faceEngine = scriptedFaceEngine(scriptedFace(1))
  const look = () =>
    evaluateLiveFrame({ faceEngine }, frame, {
      tracker: new FaceTracker(),
      farRange: true,
      isMirrored: false,
    })
  faceEngine.fails = new Error('out of memory')
  expect((await look()).message).toBe('Arahkan wajah ke dalam garis oval')
  // The error is still set, so this also shows that a closed engine is reported as such rather
  // than as a failed look.
  faceEngine.isOpen = false
  expect((await look()).message).toBe('Menyiapkan sensor pendeteksi wajah...')
})

// A uniform 128 lies between the light limits of 35 and 235, but without any differences its
// variance is 0, below the 25 a sharp frame needs. The alternating levels average 120 and do
// differ.
test.each<[message: string, isBlurry: boolean, levels: (index: number) => number]>([
  ['OK', false, index => (index % 2 ? 100 : 140)],
  ['Pencahayaan terlalu gelap (20/255)', false, () => 20],
  ['Cahaya terlalu silau (250/255)', false, () => 250],
  ['Kamera goyang/buram, harap tahan stabil', true, () => 128],
])('a frame is judged before a face is looked for: %s', (message, isBlurry, levels) => {
  const pictures = Object.assign(scriptedPictures(), { levels })
  expect(checkFrameLighting({ pictures }, frame)).toMatchObject({ message, isBlurry })
})

test('a face keeps its number while it moves, and nobody takes it over', () => {
  const tracker = new FaceTracker()
  // Time stands still at 0 for these calls, so only the positions decide who is who.
  const ids = (...centers: number[]) => idsAt(0, ...centers)
  const idsAt = (now: number, ...centers: number[]) =>
    tracker
      .follow(
        centers.map(x => ({ box: boxOf(x, 300, 200) })),
        now,
      )
      .map(({ trackingId }) => trackingId)
  const [ani, budi] = ids(200, 800)
  // Both moved by 60 and are listed in the opposite order: the number follows the place, not the
  // order.
  expect(ids(760, 260)).toEqual([budi, ani])
  expect(ids(720)).toEqual([budi])
  // Ani was absent from one frame and still gets the old number back.
  expect(ids(300, 700)).toEqual([ani, budi])
  // After two empty frames in a row the numbers are given up, so a face at 300 is somebody new.
  ids()
  ids()
  const [later] = ids(300)
  expect([ani, budi]).not.toContain(later)
  // Boxes 200 wide around 300 and 500 only touch, which is too far for the same person when no
  // movement is known.
  expect(ids(500)).not.toEqual([later])
  // Somebody who walks is expected farther on, also when a frame comes late.
  const [walker] = idsAt(1000, 200)
  // 60 pixels in 150 ms are 0.4 per ms, so 600 ms later the walker is expected 240 farther on, at
  // 500. The box there does not overlap the last one, so without the speed the number would be
  // lost.
  expect(idsAt(1150, 260)).toEqual([walker])
  expect(idsAt(1750, 500)).toEqual([walker])
})
