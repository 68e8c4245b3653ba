import { expect, test, vi } from 'vitest'
import { scriptedPlatform, scriptedTabs } from './scripted'

test('scripted tabs wait for each other, also behind work that failed, and hear only the others', async () => {
  const first = scriptedTabs()
  const second = first.another()
  const order: string[] = []
  const work =
    (name: string, fails = false) =>
    async () => {
      order.push(`${name} begins`)
      await Promise.resolve()
      order.push(`${name} ends`)
      if (fails) throw new Error(name)
    }
  const failing = first.withLock('refresh', work('first', true)).catch(() => 'failed')
  const waiting = second.withLock('refresh', work('second'))
  expect(await second.withLock('refresh', async () => 'busy', { ifFree: true })).toBeUndefined()
  expect(await failing).toBe('failed')
  await waiting
  expect(order).toEqual(['first begins', 'first ends', 'second begins', 'second ends'])
  expect(await first.isLocked('refresh')).toBe(false)

  const heard = vi.fn()
  const { signal } = new AbortController()
  first.listen('session', heard, signal)
  second.tell('session', 'ended')
  first.tell('session', 'mine')
  expect(heard.mock.calls).toEqual([['ended']])
})

test('an override takes the place of a double and keeps its own type', async () => {
  const nfc = { isAvailable: async () => false, start: async () => {}, broken: true }
  const device = scriptedPlatform({ nfc })
  expect(device.nfc.broken).toBe(true)
  device.network.goOffline()
  expect(await device.network.transports()).toEqual([])
})
