import { beforeEach, expect, test, vi } from 'vitest'
import type { PostScheduleModel, ScheduleModel } from '@/core/database'
import { WibTime } from '@/core/time'
import type { Platform } from '@/platform'
import { mergePatrolSop } from '.'

const PLANS = 'patrol_sop_snapshot_v1'
let stored: Map<string, unknown>
let device: Pick<Platform, 'preferences' | 'tabs'>

beforeEach(() => {
  stored = new Map()
  let free: Promise<unknown> = Promise.resolve()
  device = {
    preferences: {
      text: async (key: string) => stored.get(key) ?? null,
      setAll: async (entries: object) => {
        for (const [key, value] of Object.entries(entries)) stored.set(key, value)
      },
    },
    tabs: {
      withLock: (_: string, work: () => Promise<unknown>) => {
        free = free.then(work)
        return free
      },
    },
  } as unknown as typeof device
})

const schedule = (serverId: string): ScheduleModel => ({
  serverId,
  userId: 'budi',
  date: '2024-03-05',
  shiftId: 'pagi',
  shiftName: 'Pagi',
  startTime: '07:00',
  endTime: '15:00',
  guardIndex: 1,
  assignmentType: 'NORMAL',
  replacedUserId: null,
  status: 'aktif',
})
const slot = (serverId: string, shiftId = 'pagi'): PostScheduleModel => ({
  serverId,
  postId: 'gerbang',
  shiftId,
  guardIndex: 1,
  assignedUserId: null,
  timeStart: '08:00',
  timeEnd: '09:00',
  activeDays: '2',
  keterangan: null,
})
const merge = async (id: string, slots: PostScheduleModel[], hour = 6, minute = 30) => {
  const plan = await mergePatrolSop(device, schedule(id), slots, new WibTime(2024, 3, 5, hour, minute))
  return plan.map(each => each.serverId)
}
const plans = () => JSON.parse(String(stored.get(PLANS)))

test('the plan is frozen from half an hour before the shift', async () => {
  expect(await merge('10', [slot('a'), slot('x', 'malam')], 6, 29)).toEqual(['a'])
  expect(stored.size).toBe(0)
  expect(await merge('10', [slot('b')])).toEqual(['b'])
  expect(await merge('10', [slot('b'), slot('c')])).toEqual(['b'])
  expect(plans()).toEqual({ 10: [slot('b')] })
})

test('a plan that cannot be stored is shown all the same', async () => {
  const full = async () => Promise.reject(new DOMException('full', 'QuotaExceededError'))
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  device = { ...device, preferences: { ...device.preferences, setAll: full } }
  expect(await merge('10', [slot('a')])).toEqual(['a'])
  expect(warn).toHaveBeenCalled()
})

test('the oldest stored plan is removed first, also when several are stored at once', async () => {
  await Promise.all(['50', '40', '30', '20', '10'].map(id => merge(id, [slot('a')])))
  expect(Object.keys(plans())).toEqual(['10', '20', '30', '40'])
  await merge('60', [slot('a')])
  expect(Object.keys(plans())).toEqual(['10', '20', '30', '60'])
})

test.each([
  ['no JSON', '{"10": [{'],
  ['no object', '7'],
  ['a slot without its texts', '{"10": [{"serverId": "old"}]}'],
  ['the plan of another shift', JSON.stringify({ 10: [slot('old', 'malam')] })],
])('%s counts as no plan', async (_, text) => {
  stored.set(PLANS, text)
  expect(await merge('10', [slot('new')])).toEqual(['new'])
  expect(plans()).toEqual({ 10: [slot('new')] })
})
