import { expect, test } from 'vitest'
import { scriptedHost } from '@/platform/host'
import { scriptedPlatform } from '@/platform/scripted'
import { platformProvider } from '../device'
import { createContainer } from '../state'
import { alwaysOnScreenWhile, secureScreenWhile, wakelockManagerProvider } from '.'

function openPhone() {
  const device = scriptedPlatform({
    host: scriptedHost({ enableSecureScreen: null, disableSecureScreen: null }),
  })
  return { device, container: createContainer(platformProvider.overrideWith(() => device)) }
}

test('the display stays on until the last desk closes, and rests in the background', () => {
  const { device, container } = openPhone()
  const [lower, upper] = [new AbortController(), new AbortController()]
  const wakelock = container.get(wakelockManagerProvider)
  alwaysOnScreenWhile(container, lower.signal)
  alwaysOnScreenWhile(container, upper.signal)
  expect(device.screen.switches).toEqual([true])

  device.lifecycle.pause()
  device.lifecycle.resume()
  expect(device.screen.switches).toEqual([true, false, true])
  expect(wakelock.refCount).toBe(2)

  upper.abort()
  expect(device.screen.isKeptOn).toBe(true)
  lower.abort()
  expect(device.screen.switches).toEqual([true, false, true, false])
})

test('a desk opened in the background lights the display only when the application returns', () => {
  const { device, container } = openPhone()
  const open = new AbortController().signal
  alwaysOnScreenWhile(container, open)
  device.lifecycle.pause()
  alwaysOnScreenWhile(container, open)
  expect(device.screen.isKeptOn).toBe(false)
  device.lifecycle.resume()
  expect(device.screen.isKeptOn).toBe(true)
})

test('a display that refuses leaves the count right', async () => {
  const { device, container } = openPhone()
  const wakelock = container.get(wakelockManagerProvider)
  device.screen.fails = new Error('low battery')
  await wakelock.acquireAlwaysOnScreen()
  expect(wakelock.refCount).toBe(1)
  await wakelock.releaseAlwaysOnScreen()
  await wakelock.releaseAlwaysOnScreen()
  expect(wakelock.refCount).toBe(0)
})

test('closing a page with a password leaves the one below it protected', () => {
  const { device, container } = openPhone()
  const [signIn, activation] = [new AbortController(), new AbortController()]
  secureScreenWhile(container, signIn.signal)
  secureScreenWhile(container, activation.signal)
  activation.abort()
  expect(device.host.calls.map(call => call.method)).toEqual(['enableSecureScreen'])
  signIn.abort()
  expect(device.host.calls.map(call => call.method)).toEqual(['enableSecureScreen', 'disableSecureScreen'])
})
