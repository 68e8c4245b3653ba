import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platformProvider } from '@/core/device'
import { type Container, createContainer } from '@/core/state'
import { scriptedFace } from '@/platform/faces'
import { scriptedPlatform } from '@/platform/scripted'
import type { CameraSlot } from '../samples'
import { EnrollmentCapture } from './capture'

let container: Container
let device = scriptedPlatform()
let leave = () => {}

beforeEach(() => {
  vi.useFakeTimers()
  device = scriptedPlatform()
  container = createContainer(platformProvider.overrideWith(() => device))
})
afterEach(() => {
  leave()
  container.dispose()
  vi.useRealTimers()
})

async function open(slot: CameraSlot, ...faces: Parameters<typeof scriptedFace>[1][]) {
  device.faceEngine.faces = faces.map(look => scriptedFace(1, look))
  const capture = new EnrollmentCapture(container, slot)
  leave = container.sub(capture.stateAtom, () => {})
  await vi.advanceTimersByTimeAsync(700)
  return capture
}

test.each<[string, CameraSlot, Parameters<typeof open>[1], string]>([
  ['looks straight ahead', 'slot2', {}, 'Hadap Depan'],
  ['should turn a little', 'slot3', {}, 'Miringkan Kepala'],
  ['has turned a little', 'slot3', { yaw: 7 }, 'Variasi Siap'],
  ['has turned too far', 'slot3', { yaw: 13 }, 'Menoleh ke Kiri'],
  ['leans as far as the advice says', 'slot3', { roll: 15 }, 'Variasi Siap'],
  ['leans too far', 'slot3', { roll: 21 }, 'Kepala Miring'],
  ['leans where they should not', 'slot2', { roll: 9 }, 'Kepala Miring'],
  ['smiles', 'slot3', { smileProbability: 0.5 }, 'Variasi Siap'],
])('who %s is told so', async (_, slot, look, title) => {
  const { currentEvaluation } = (await open(slot, look)).state
  expect(currentEvaluation.title).toBe(title)
})

test('a face that holds still is taken by itself, and stays under review until it is taken again', async () => {
  const capture = await open('slot2', {})
  expect(capture.state.holdProgress).toBeGreaterThan(0)
  await vi.advanceTimersByTimeAsync(1000)
  expect(capture.state).toMatchObject({ stage: 'review', captured: { photo: device.camera.photo } })
  await vi.advanceTimersByTimeAsync(3000)
  expect(await capture.acceptPhoto()).toMatchObject({ photo: device.pictures.photo })
  capture.retakePhoto()
  expect(capture.state).toMatchObject({ stage: 'live', captured: null })
})

test('whoever moves away in time is not photographed, and the shutter refuses', async () => {
  const capture = await open('slot2', {})
  device.faceEngine.faces = []
  await vi.advanceTimersByTimeAsync(3000)
  expect(capture.state).toMatchObject({ stage: 'live', holdProgress: 0 })
  expect(await capture.captureNow()).toBe(false)
})

test('without the engine nothing is taken', async () => {
  device.faceEngine.isOpen = false
  const capture = await open('slot2', {})
  await vi.advanceTimersByTimeAsync(3000)
  expect(capture.state.stage).toBe('live')
  expect(await capture.captureNow()).toBe(false)
})

test('if the camera gives no still, the last good frame is used', async () => {
  const capture = await open('slot2', {})
  const { camera } = device
  const opened = camera.open
  camera.open = async request => ({
    ...(await opened(request)),
    takePhoto: () => Promise.reject(new Error('busy')),
  })
  capture.switchCamera()
  await vi.advanceTimersByTimeAsync(3000)
  expect(capture.state.captured?.photo).toBe(device.pictures.photo)
})
