/*
 * Runs the engine notifier on a scripted device with fake timers, and replaces the face sync so
 * that only its calls are counted.
 */
import { expect, test, vi } from 'vitest'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { faceEngineProvider } from './engine-notifier'
import { faceTemplateSyncProvider } from './template-sync'

test('an engine that breaks down while a desk is open is started again', async () => {
  vi.useFakeTimers()
  const device = scriptedPlatform()
  const deltaFaceSyncIfDue = vi.fn()
  const container = createContainer(
    platformProvider.overrideWith(() => device),
    faceTemplateSyncProvider.overrideWith(() => ({ deltaFaceSyncIfDue }) as never),
  )
  container.sub(faceEngineProvider, () => {})
  expect(deltaFaceSyncIfDue).toHaveBeenCalledOnce()
  // Lets the first opening finish. The repeated check reopens a closed engine only from "ready" or
  // "failed", so the breakdown must come after that.
  await vi.advanceTimersByTimeAsync(0)
  device.faceEngine.isOpen = false
  // One full pause, after which the check runs once.
  await vi.advanceTimersByTimeAsync(5000)
  expect([container.get(faceEngineProvider).stage, device.faceEngine.isOpen]).toEqual(['ready', true])
  container.dispose()
  vi.useRealTimers()
})
