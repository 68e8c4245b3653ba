import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { apiClientProvider } from '@/core/api/client'
import { ApiException } from '@/core/api/contract'
import { createContainer } from '@/core/state'
import { syncServiceProvider } from '@/core/sync/service'
import { prayerChipText } from './labels'
import { PrayerSessionNotifier } from './prayer-session'
import { stubSessionStorage } from './testing'

const setClock = (clock: string) => vi.setSystemTime(new Date(`2026-03-${clock}+07:00`))

beforeEach(() => {
  stubSessionStorage()
  vi.useFakeTimers({ toFake: ['Date'] })
  setClock('05T05:20')
})
afterEach(() => {
  vi.useRealTimers()
})

const answer = (waktu: string | null) => ({ data: { golongan: [{ gender: 'PUTRA', waktu }] } })

interface School {
  get?: () => Promise<unknown>
  post?: (path: string) => Promise<unknown>
  takeWaiting?: () => Promise<void>
}

function openPanel({ get, post, takeWaiting = async () => {} }: School) {
  const container = createContainer(
    apiClientProvider.overrideWith(() => ({ apiGet: get, apiPost: post }) as never),
    syncServiceProvider.notifier.overrideWith(() => ({ flushPendingUploads: takeWaiting }) as never),
  )
  return new PrayerSessionNotifier(container, 'subuh')
}

test('an answer from before the prayer began does not undo its start', async () => {
  let arrive = (_answer: unknown) => {}
  const prayer = openPanel({
    get: () => new Promise(resolve => (arrive = resolve)),
    post: async path => answer(path.endsWith('mulai') ? '05:12:30' : null),
  })
  const poll = prayer.loadPrayerSession()
  expect(await prayer.sendPrayerSessionAction(false, 'PUTRA', 'rahasia')).toBeNull()
  arrive(answer(null))
  await poll
  expect(prayer.state?.startTimeByGroup.get('PUTRA')).toBe('05:12:30')
})

test('on a slow line the first answer counts, however often the panel asks', async () => {
  const prayer = openPanel({
    get: () => new Promise(resolve => setTimeout(resolve, 10, answer('05:12:30'))),
  })
  await Promise.all([prayer.loadPrayerSession(), prayer.loadPrayerSession()])
  expect(prayer.state?.startTimeByGroup.get('PUTRA')).toBe('05:12:30')
})

test('after a reload without a network the prayer is known, until the day ends', async () => {
  await openPanel({ get: async () => answer('05:12:30') }).loadPrayerSession()
  const reloaded = openPanel({ get: () => Promise.reject(new Error('offline')) })
  await reloaded.loadPrayerSession()
  expect(reloaded.at(new Date())?.startTimeByGroup.get('PUTRA')).toBe('05:12:30')
  setClock('06T04:40')
  await reloaded.loadPrayerSession()
  expect(reloaded.state).toBeNull()
  expect(openPanel({}).state).toBeNull()
})

test("an answer that has travelled past midnight is yesterday's", async () => {
  setClock('05T23:59:59')
  const prayer = openPanel({
    get: async () => {
      setClock('06T00:00:01')
      return answer('19:05:00')
    },
  })
  await prayer.loadPrayerSession()
  expect(prayer.at(new Date())).toBeNull()
})

test('the school hears of who came late before it forgives them', async () => {
  const heard: string[] = []
  const prayer = openPanel({
    takeWaiting: async () => void heard.push('attendance'),
    post: async path => {
      heard.push(path)
      return answer(null)
    },
  })
  await prayer.sendPrayerSessionAction(false, 'PUTRA', 'x')
  await prayer.sendPrayerSessionAction(true, 'PUTRA', 'x')
  expect(heard).toEqual(['absensi/shalat/mulai', 'attendance', 'absensi/shalat/batal'])
})

test('a refused start gives the reason and changes nothing', async () => {
  const refused = openPanel({ post: () => Promise.reject(new ApiException('Password salah.', 403)) })
  expect(await refused.sendPrayerSessionAction(false, 'PUTRA', 'salah')).toBe('Password salah.')
  const unreadable = openPanel({ post: async () => ({ golongan: ['PUTRA'] }) })
  expect(await unreadable.sendPrayerSessionAction(true, 'PUTRA', 'x')).toBe('Gagal menghubungi server.')
  expect(unreadable.state).toBeNull()
})

test.each([
  [{}, false, null],
  [{ PUTRA: null, PUTRI: null }, false, 'Shalat dimulai'],
  [{ PUTRA: null, PUTRI: null }, true, null],
  [{ PUTRA: '04:35:20' }, true, 'Mulai 04:35'],
  [{ PUTRA: '04:35:20', PUTRI: null }, false, 'Putra 04:35'],
  [{ PUTRA: '04:35:20', PUTRI: '04:40:00' }, false, 'Putra 04:35\nPutri 04:40'],
])('%j, closed %s: the chip says %j', (groups, isClosed, text) => {
  expect(prayerChipText(new Map(Object.entries(groups)), isClosed)).toBe(text)
})
