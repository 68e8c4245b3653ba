import { expect, test, vi } from 'vitest'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { overlaysProvider } from '@/ui/overlays'
import { browserHistoryProvider } from '@/ui/pages/page-stack'
import { scanAccessProvider } from './scan-access'

test('the explaining dialog closes when somebody allows camera and position in the browser itself', async () => {
  const device = scriptedPlatform()
  const container = createContainer(
    platformProvider.overrideWith(() => device),
    browserHistoryProvider.overrideWith(() => ({ push() {}, replace() {}, back() {}, onArrive() {} })),
  )
  device.permissions.states.set('camera', 'permanentlyDenied')
  device.permissions.states.set('location', 'permanentlyDenied')
  container.sub(scanAccessProvider, () => {})
  const questions = () => container.get(overlaysProvider).filter(({ open }) => open).length
  await vi.waitFor(() => expect(questions()).toBe(1))
  device.permissions.set('location', 'granted')
  device.permissions.set('camera', 'granted')
  await vi.waitFor(() => expect(container.get(scanAccessProvider).cameraReady).toBe(true))
  expect(questions()).toBe(0)
  container.dispose()
})
