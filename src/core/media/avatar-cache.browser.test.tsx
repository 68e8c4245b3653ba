import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AvatarCache } from '.'
import { PhotoStore } from './photo-store'

const url = `${location.origin}/uploads/a.jpg`
const server = vi.fn<typeof fetch>()
const day = (count: number) => new Date(Date.UTC(2025, 2, 1 + count))
const photo = (text: string, etag: string) => new Response(text, { headers: { etag } })
const contentOf = async (file: string | null) => file && (await realFetch(file)).text()
const realFetch = window.fetch

beforeEach(async () => {
  await new AvatarCache().clearAvatarCache()
  vi.useFakeTimers({ toFake: ['Date'], now: day(0) })
  vi.stubGlobal('fetch', server)
  server.mockReset()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('two who ask at once cause one download, without a token', async () => {
  server.mockResolvedValue(photo('ani', '"1"'))
  const cache = new AvatarCache()
  const [one, other] = await Promise.all([cache.getAvatarFile(url), cache.getAvatarFile(url)])
  expect(one).toBe(other)
  expect(await contentOf(one)).toBe('ani')
  expect(server).toHaveBeenCalledOnce()
  expect(server.mock.lastCall?.[1]).toMatchObject({ headers: {}, credentials: 'omit' })
})

test('a photo is asked for again after a week, and stays when it is the same or nobody answers', async () => {
  server.mockResolvedValueOnce(photo('ani', '"1"'))
  await new AvatarCache().getAvatarFile(url)
  const show = async () => contentOf(await new AvatarCache().getAvatarFile(url))

  vi.setSystemTime(day(6))
  expect(await show()).toBe('ani')
  expect(server).toHaveBeenCalledTimes(1)

  vi.setSystemTime(day(8))
  server.mockRejectedValueOnce(new TypeError('offline'))
  expect(await show()).toBe('ani')

  server.mockResolvedValueOnce(new Response(null, { status: 304 }))
  expect(await show()).toBe('ani')
  expect(server.mock.lastCall?.[1]?.headers).toEqual({ 'If-None-Match': '"1"' })

  vi.setSystemTime(day(14))
  expect(await show()).toBe('ani')
  expect(server).toHaveBeenCalledTimes(3)

  vi.setSystemTime(day(16))
  server.mockResolvedValueOnce(photo('ani in a new dress', '"2"'))
  expect(await show()).toBe('ani in a new dress')
})

test.each([
  ['a refusal', () => Promise.resolve(new Response('tidak ada', { status: 404 }))],
  ['an empty answer', () => Promise.resolve(new Response(''))],
  ['no network', () => Promise.reject(new TypeError('offline'))],
])('%s gives no photo, and the next one asks again', async (_what, answer) => {
  server.mockImplementationOnce(answer).mockResolvedValueOnce(photo('ani', '"1"'))
  const cache = new AvatarCache()
  expect(await cache.getAvatarFile(url)).toBeNull()
  expect(await contentOf(await cache.getAvatarFile(url))).toBe('ani')
})

test('beyond the limit, the photo that was stored or confirmed longest ago goes', async () => {
  const store = new PhotoStore(40)
  const photoOf15 = new Blob(['fifteen letters'])
  for (const name of ['ani', 'budi', 'ani', 'cici']) await store.put(`${url}?${name}`, photoOf15, null)
  const kept = await Promise.all(['ani', 'budi', 'cici'].map(name => store.get(`${url}?${name}`)))
  expect(kept.map(each => each?.photo.size)).toEqual([15, undefined, 15])
})

test('photos give way until none is left, and those on the screen stay there', async () => {
  server.mockImplementation(async () => photo('ani', '"1"'))
  const cache = new AvatarCache()
  const shown = await cache.getAvatarFile(url)
  expect(await cache.makeRoom()).toBe(true)
  expect(await cache.makeRoom()).toBe(false)
  expect(await contentOf(shown)).toBe('ani')
})

test('photos that nobody shows any more leave the memory', async () => {
  server.mockImplementation(async () => photo('ani', '"1"'))
  const cache = new AvatarCache()
  const release = cache.hold(url)
  const shown = (await cache.getAvatarFile(url)) ?? ''
  const openMany = async (prefix: string) => {
    for (let count = 0; count < 30; count++) await cache.getAvatarFile(`${url}?${prefix}${count}`)
  }
  await openMany('a')
  expect(await contentOf(shown)).toBe('ani')
  expect(cache.memoryFiles.size).toBeLessThan(30)

  release()
  await openMany('b')
  await expect(realFetch(shown)).rejects.toThrow()
})
