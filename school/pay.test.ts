import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createSchool } from './index'
import { visitor } from './testing'
import { atWib } from './time'

const at = (date: string, clock: string) => vi.setSystemTime(atWib(date, clock))

beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => vi.useRealTimers())

async function guardFrom(date: string, clock: string) {
  at(date, clock)
  const ask = await visitor(createSchool({ students: 5 }).app, 'satpam')
  const get = async (path: string) => (await ask('GET', path)).body
  return {
    ask,
    score: () => get('/kpi/me'),
    slip: (period: string) => get(`/payrolls/detail?period=${period}`),
    history: async () =>
      (await get('/kpi/me/history')).data.map((month: { periodMonth: string; status: string }) => [
        month.periodMonth,
        month.status,
      ]),
  }
}

test('a month that ends is paid as it was counted, and the ones before it stay', async () => {
  const { score, slip, history, ask } = await guardFrom('2026-03-31', '21:30')
  const [march, february] = [await slip('2026-03'), await slip('2026-02')]
  expect(march).toMatchObject({ isEstimated: true, kpiGrade: 'A+' })
  expect(march.attendCount).toBeGreaterThan(20)

  at('2026-04-01', '00:10')
  expect(await score()).toEqual({ periodMonth: '2026-04', status: 'draft' })
  expect(await slip('2026-04')).toMatchObject({ attendCount: 0, kpiBonus: 0, totalSalary: 0 })
  expect((await history()).slice(0, 2)).toEqual([
    ['2026-03', 'calculated'],
    ['2026-02', 'locked'],
  ])
  expect(await slip('2026-02')).toEqual(february)

  // The last shift of March is delivered late, and once more after the books were closed.
  const checkIn = (id: string, day: string) => ({
    id,
    userId: 'user-satpam',
    scheduleId: `jadwal-user-satpam-${day}`,
    checkInTime: atWib(day, '14:00').toISOString(),
  })
  await ask('POST', '/sync/upload', { attendances: [checkIn('terlambat', '2026-03-31')] })
  const paid = { attendCount: march.attendCount + 1, scheduledCount: march.scheduledCount + 1 }
  expect(await slip('2026-03')).toMatchObject({ ...paid, isEstimated: true })
  at('2026-04-03', '08:00')
  expect((await history())[0]).toEqual(['2026-03', 'locked'])
  await ask('POST', '/sync/upload', { attendances: [checkIn('lupa', '2026-03-30')] })
  expect(await slip('2026-03')).toMatchObject({ ...paid, isEstimated: false })
})

test.each(['05:00', '09:00', '23:30'])('at %s the score is what its parts add up to', async clock => {
  const { score } = await guardFrom('2026-03-03', clock)
  const { currentKpiScore, kpiBreakdown } = await score()
  const parts = kpiBreakdown.map(({ score, weight }: Record<string, number>) => (score ?? 0) * (weight ?? 0))
  expect(currentKpiScore).toBe(Math.round((parts[0] + parts[1]) / 100))
})
