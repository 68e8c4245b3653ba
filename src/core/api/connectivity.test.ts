import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Transport } from '@/platform/connectivity'
import { ConnectivityService } from './connectivity'

let transports: Transport[] = ['wifi']
const network = { transports: async () => transports, watch: () => {} }
const answered = vi.fn<() => Promise<Response>>()

beforeEach(() => {
  vi.useFakeTimers()
  transports = ['wifi']
  answered.mockReset().mockImplementation(async () => new Response('', { status: 404 }))
  vi.stubGlobal('fetch', answered)
})
afterEach(() => void vi.useRealTimers())

test('a network without internet counts as none; one answer of three, whatever it says, is enough', async () => {
  const connectivity = new ConnectivityService(network)
  answered.mockRejectedValue(new TypeError('no route'))
  expect([await connectivity.hasConnection(), await connectivity.hasRealInternet()]).toEqual([true, false])

  answered.mockResolvedValueOnce(new Response('', { status: 500 }))
  expect(await connectivity.hasRealInternet()).toBe(true)
})

test('a confirmation holds for 20 seconds, and ends with the network', async () => {
  const connectivity = new ConnectivityService(network)
  expect(await Promise.all([connectivity.hasRealInternet(), connectivity.hasRealInternet()])).toEqual([
    true,
    true,
  ])
  expect(answered).toHaveBeenCalledTimes(3)
  vi.advanceTimersByTime(10_000)
  await connectivity.hasRealInternet()
  expect(answered).toHaveBeenCalledTimes(3)
  vi.advanceTimersByTime(15_000)
  await connectivity.hasRealInternet()
  expect(answered).toHaveBeenCalledTimes(6)

  transports = ['other']
  expect(await connectivity.hasRealInternet()).toBe(false)
  expect(connectivity.lastInternetConfirmedAt).toBeNull()
  expect(answered).toHaveBeenCalledTimes(6)
})
