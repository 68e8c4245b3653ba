import 'fake-indexeddb/auto'
import Dexie, { RangeSet } from 'dexie'
import { expect, test, vi } from 'vitest'
import { deviceStore } from './device-store'
import { browserPreferences, scriptedPreferences } from './preferences'
import { browserSecrets } from './secrets'

test.each([
  ['the browser', browserPreferences()],
  ['the double', scriptedPreferences()],
])(
  'preferences of %s: kinds are kept apart, updates do not lose each other, changes are heard',
  async (_, store) => {
    await store.setAll({ volume: 0.8, muted: false, tone: 'chime' })
    expect([await store.number('volume'), await store.flag('muted'), await store.text('tone')]).toEqual([
      0.8,
      false,
      'chime',
    ])
    expect([await store.text('volume'), await store.number('muted'), await store.flag('absent')]).toEqual([
      null,
      null,
      null,
    ])

    const heard = vi.fn()
    const watching = new AbortController()
    store.watch('count', heard, watching.signal)
    await store.number('count')
    expect(heard).not.toHaveBeenCalled()
    const one = (old: unknown) => (typeof old === 'number' ? old : 0) + 1
    await Promise.all(Array.from({ length: 20 }, () => store.update('count', one)))
    expect(await store.number('count')).toBe(20)
    await vi.waitFor(() => expect(heard).toHaveBeenCalled())

    watching.abort()
    heard.mockClear()
    await store.update('count', () => null)
    await store.remove('tone', 'absent')
    expect((await store.keys()).sort()).toEqual(['muted', 'volume'])
    expect(heard).not.toHaveBeenCalled()
  },
)

test('a secret is stored encrypted, and rejects when its key is gone', async () => {
  const secrets = browserSecrets()
  await Promise.all([secrets.write('auth_token', 'ey.token'), secrets.write('user_data', '{"name":"Siti"}')])
  expect([await secrets.read('auth_token'), await secrets.read('user_data')]).toEqual([
    'ey.token',
    '{"name":"Siti"}',
  ])
  expect(await secrets.read('absent')).toBeNull()

  const [stored] = await deviceStore.secrets.toArray()
  expect(new TextDecoder().decode(stored?.sealed)).not.toContain('token')
  expect((await deviceStore.sealingKeys.toArray()).map(key => key.extractable)).toEqual([false])

  await deviceStore.sealingKeys.clear()
  await expect(secrets.read('auth_token')).rejects.toThrow()
  await secrets.write('auth_token', 'new')
  await expect(secrets.read('user_data')).rejects.toThrow()
  expect(await secrets.read('auth_token')).toBe('new')
})

test('a page restored from the back/forward cache learns that anything may have changed', () => {
  const heard = vi.fn()
  const watching = new AbortController()
  browserSecrets().watch('user_data', heard, watching.signal)
  Dexie.on.storagemutated.fire({ all: new RangeSet(-Infinity, [[]]) })
  expect(heard).toHaveBeenCalledOnce()
  watching.abort()
})
