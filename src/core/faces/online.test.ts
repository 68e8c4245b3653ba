import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { OnlineFaceService } from './online'

let answer: unknown
const apiPost = vi.fn(async () => answer)
let online: OnlineFaceService

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  online = new OnlineFaceService({ apiPost }, () => new AbortController().signal)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('two failures in a row leave the service out for half a minute, and then one is enough', () => {
  online.recordOnlineFailure()
  expect(online.isOnlineBreakerOpen()).toBe(false)
  online.recordOnlineFailure()
  vi.advanceTimersByTime(29_999)
  expect(online.isOnlineBreakerOpen()).toBe(true)
  expect(online.isMultiFaceBreakerOpen()).toBe(false)
  vi.advanceTimersByTime(10_001)
  expect(online.isOnlineBreakerOpen()).toBe(false)
  online.recordOnlineFailure()
  expect(online.isOnlineBreakerOpen()).toBe(true)
  online.resetOnlineBreaker()
  online.recordOnlineFailure()
  expect(online.isOnlineBreakerOpen()).toBe(false)
})

test.each([
  [
    { success: true, isMatch: 1, matchedStudent: { id: 7 } },
    { isMatch: false, candidate: { id: 7 } },
  ],
  [
    { candidate: 'Ahmad', siswa: { id: 7 } },
    { success: false, candidate: null, distance: 999 },
  ],
  [[], { success: false, message: 'Format respon server tidak valid' }],
])('of one face the school answers %j', async (sent, read) => {
  answer = sent
  expect(await online.verifyFaceOnline('')).toMatchObject(read)
  expect(apiPost).toHaveBeenLastCalledWith(
    'absensi/face-verify',
    { faceModelVersion: 'arcface-512d', threshold: 43 },
    expect.anything(),
  )
})

test('a queue waits six seconds for one face and ten for several, whatever the request does', async () => {
  const times = vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => {
    const time = new AbortController()
    queueMicrotask(() => time.abort(new Error('late')))
    return time.signal
  })
  apiPost.mockReturnValueOnce(new Promise(() => {})).mockReturnValueOnce(new Promise(() => {}))
  await expect(online.verifyFaceOnline('photo')).rejects.toThrow('late')
  await expect(online.verifyFacesOnlineMulti('photo')).rejects.toThrow('late')
  expect(times.mock.calls).toEqual([[6000], [10_000]])
})

test('each of several faces has a box if its coordinates are complete', async () => {
  answer = {
    success: true,
    results: [{ bbox: [1, 2, 3, 4, 5] }, { bbox: [1, 2, 3] }, { bbox: [1, 2, null, 4] }],
  }
  const { faceCount, results } = await online.verifyFacesOnlineMulti('photo')
  expect(faceCount).toBe(3)
  expect(results.map(({ box }) => box)).toEqual([{ left: 1, top: 2, right: 3, bottom: 4 }, null, null])

  answer = null
  expect(await online.verifyFacesOnlineMulti('photo')).toMatchObject({
    success: false,
    results: [],
    message: 'Format respon multi-face server tidak valid',
  })
})

test.each([{ similarity: '91' }, { message: 5 }, { results: ['Ahmad'] }])('%j is no answer', async sent => {
  answer = sent
  const asked = 'results' in sent ? online.verifyFacesOnlineMulti('photo') : online.verifyFaceOnline('photo')
  await expect(asked).rejects.toThrow(TypeError)
})
