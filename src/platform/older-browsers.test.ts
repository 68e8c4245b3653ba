import { expect, test, vi } from 'vitest'
import './older-browsers'

vi.hoisted(() => {
  for (const name of ['any', 'timeout']) Reflect.deleteProperty(AbortSignal, name)
})

test('on an old browser, too, a signal ends with the first that it follows, and many cost no more than one', () => {
  const [session, scan] = [new AbortController(), new AbortController()]
  const listen = vi.spyOn(session.signal, 'addEventListener')
  const looks = [1, 2, 3].map(() => AbortSignal.any([session.signal, scan.signal]))
  const request = AbortSignal.any([session.signal])
  expect(listen).toHaveBeenCalledTimes(1)

  scan.abort('seen')
  expect(AbortSignal.any([session.signal, scan.signal]).reason).toBe('seen')
  expect(request.aborted).toBe(false)
  session.abort('signed out')
  expect(request.reason).toBe('signed out')
  expect(looks.map(({ reason }) => reason)).toEqual(['seen', 'seen', 'seen'])
})

test('on an old browser, too, a request that nobody answers ends as one that took too long', async () => {
  const signal = AbortSignal.timeout(5)
  expect(signal.aborted).toBe(false)
  await vi.waitFor(() => expect(signal.reason).toMatchObject({ name: 'TimeoutError' }))
})
