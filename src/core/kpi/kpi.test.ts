import { afterEach, expect, test, vi } from 'vitest'
import { apiClientProvider } from '@/core/api/client'
import { ApiException } from '@/core/api/contract'
import { platformProvider } from '@/core/device'
import { sessionScopeProvider } from '@/core/session/scope'
import { writeStoredUser } from '@/core/session/store'
import { createContainer } from '@/core/state'
import { syncServiceProvider } from '@/core/sync/service'
import { scriptedPlatform } from '@/platform/scripted'
import { estimateIncome, profileKpiProvider } from '.'
import { gradeOf } from './grade'
import { initialProfileKpiState } from './state'
import { applyReplies, type KpiReplies } from './summary'

const tiers = [
  { grade: 'A+', minScore: 95, maxScore: 100, incentive: 900_000, label: 'Istimewa' },
  { grade: 'A', minScore: 90, maxScore: 94.99, incentive: 800_000, label: 'Hebat' },
]
const none = { payroll: null, dash: null, history: null }
const read = (replies: Partial<KpiReplies>) =>
  applyReplies(initialProfileKpiState, { kpiMe: {}, ...none, ...replies })

test.each([
  [100, 'A+', 'Istimewa'],
  [94.995, 'A', 'Hebat'],
  [100.4, 'A+', 'Sangat Istimewa'],
  [89.99, 'B', 'Baik'],
  [59.9, 'E', 'Perlu Pembinaan'],
])('a score of %d is an %s: %s', (score, grade, label) => {
  expect(gradeOf(score, tiers)).toMatchObject({ grade, label })
})

const shifts = { morningTotal: 500_000, nightTotal: 600_000 }

test.each<[string, Partial<KpiReplies>, object]>([
  [
    'shifts and bonuses make the total, whatever the school has summed up',
    { payroll: { totalSalary: 1, kpiBonus: 100_000, eventHonor: 50_000, shiftBreakdown: shifts } },
    { baseSalary: 1_100_000, totalSalary: 1_250_000, totalBonus: 150_000 },
  ],
  [
    'the dashboard stands in for the payroll',
    { dash: { estimatedSalary: 900_000, estimatedBonus: 200_000 } },
    { totalSalary: 900_000, totalBonus: 200_000, kpiBonus: null },
  ],
  [
    'also with its shifts',
    { dash: { estimatedSalary: 900_000, estimatedBonus: 200_000, shiftBreakdown: shifts } },
    { totalSalary: 1_100_000, totalBonus: 200_000 },
  ],
  [
    'an older school names the months otherwise',
    { kpiMe: { period_month: 202503 }, history: { data: null, rows: [{ period_month: '2025-02' }] } },
    {
      periodMonth: '202503',
      history: [{ periodMonth: '2025-02', kpiScore: 0, totalBonus: 0, totalSalary: 0 }],
    },
  ],
  ['a history of another shape is none', { history: { items: [{}] } }, { history: [] }],
])('%s', (_what, replies, expected) => {
  expect(read(replies)).toMatchObject(expected)
})

test('an amount that is no number is refused, not shown as something else', () => {
  expect(() => read({ payroll: { totalSalary: '900.000' } })).toThrow(TypeError)
})

test.each<[string, Partial<KpiReplies>, object | null]>([
  [
    'the shifts are the base',
    { payroll: { baseSalary: 1, kpiBonus: 400, eventHonor: 30, violationBonus: 5, shiftBreakdown: shifts } },
    { base: 1_100_000, kpiIncentive: 400, bonus: 435, total: 1_100_435 },
  ],
  [
    'without shifts the basic salary is',
    { payroll: { baseSalary: 900, kpiBonus: 100 } },
    { base: 900, total: 1000 },
  ],
  [
    'a total alone is divided, not added to',
    { payroll: { totalSalary: 1000, kpiBonus: 100, eventHonor: 50 } },
    { base: 850, kpiIncentive: 100, total: 1000 },
  ],
  [
    'the dashboard knows the bonuses as one sum',
    { dash: { estimatedSalary: 900, estimatedBonus: 200 } },
    { base: 700, kpiIncentive: 200, total: 900 },
  ],
  ['nothing reported is no sum, not 0', {}, null],
  ['a total below its bonuses cannot hold them', { payroll: { totalSalary: 0, kpiBonus: 100 } }, null],
])('income: %s', (_what, replies, income) => {
  const estimated = estimateIncome(read(replies))
  if (income) expect(estimated).toMatchObject(income)
  else expect(estimated).toBeNull()
})

test('a sum of bonuses already holds the honor of events', () => {
  const month = { baseSalary: 1000, totalBonus: 300, eventHonor: 70, violationBonus: 30 }
  expect(estimateIncome(month)).toMatchObject({ kpiIncentive: 200, bonus: 300, total: 1300 })
})

type Answers = Record<string, unknown>
const march = { currentKpiScore: 90, periodMonth: '2025-03' }

async function openPhone(role = 'satpam') {
  const platform = scriptedPlatform()
  const school = { answers: {} as Answers, asked: [] as string[] }
  const apiGet = async (path: string) => {
    school.asked.push(path)
    const answer = await school.answers[path]
    if (answer === undefined) throw new ApiException('Layanan sedang tidak tersedia.', 503)
    return answer
  }
  const user = { id: 'slamet', role }
  await writeStoredUser(platform.secrets, user)
  const open = () => {
    const container = createContainer(
      platformProvider.overrideWith(() => platform),
      apiClientProvider.overrideWith(() => ({ apiGet }) as never),
    )
    container.get(sessionScopeProvider.notifier).open(user.id, user.role)
    return {
      container,
      kpi: container.get(profileKpiProvider.notifier),
      look: () => container.sub(profileKpiProvider, () => {}),
      get state() {
        return container.get(profileKpiProvider)
      },
    }
  }
  return { platform, school, open }
}
const cacheKey = 'profile_kpi_cache_slamet'

afterEach(() => vi.restoreAllMocks())

test('a payslip with a wrong figure is refused', async () => {
  const { school, open } = await openPhone()
  const { kpi } = open()
  school.answers = { 'payrolls/detail': { totalSalary: 900, kpiScore: 92 } }
  expect(await kpi.loadPayrollDetail('2025-02')).toMatchObject({ totalSalary: 900, kpiScore: 92 })
  school.answers = { 'payrolls/detail': { totalSalary: '900' } }
  expect(await kpi.loadPayrollDetail('2025-02')).toBeNull()
})

test('nobody but a guard asks for a score', async () => {
  const { school, open } = await openPhone('guru')
  const app = open()
  app.look()
  await app.kpi.loadProfileKpi()
  expect(school.asked).toEqual([])
  expect(app.state).toEqual(initialProfileKpiState)
})

test('what was known shows at the next start, also without a network', async () => {
  const { school, platform, open } = await openPhone()
  const first = open()
  first.look()
  await vi.waitFor(() => expect(first.state.error).toBe('Layanan sedang tidak tersedia.'))
  school.answers = { 'kpi/me': march, 'payrolls/detail': { totalSalary: 700 } }
  await first.kpi.loadProfileKpi()
  expect(first.state).toMatchObject({ currentKpiScore: 90, totalSalary: 700, loading: false, error: null })
  await vi.waitFor(() => expect(platform.preferences.entries.has(cacheKey)).toBe(true))

  school.answers = {}
  const next = open()
  next.look()
  await vi.waitFor(() => expect(next.state).toMatchObject({ totalSalary: 700, loading: false, error: null }))
})

test('a school without any figure for a new guard has answered all the same', async () => {
  const { school, open } = await openPhone()
  const { kpi } = open()
  school.answers = { 'kpi/me': {}, 'payrolls/detail': {} }
  await kpi.loadProfileKpi()
  expect(kpi.state).toMatchObject({
    isAnswered: true,
    isPayAnswered: true,
    loading: false,
    totalSalary: null,
  })
  school.answers = {}
  await kpi.loadProfileKpi()
  expect(kpi.state).toMatchObject({ isAnswered: true, error: null })
})

test('a failed request leaves the month as it was; the next month begins with nothing of it', async () => {
  const { school, open } = await openPhone()
  const { kpi, ...app } = open()
  const pay = { totalSalary: 700, kpiGrade: 'A', incentiveTiers: tiers }
  const history = [{ periodMonth: '2025-02' }]
  school.answers = { 'kpi/me': march, 'payrolls/detail': pay, 'kpi/me/history': history }
  await kpi.loadProfileKpi()

  school.answers = { 'kpi/me': { ...march, currentKpiScore: 95 }, 'dashboard/satpam': { estimatedSalary: 1 } }
  await kpi.loadProfileKpi()
  expect(kpi.state).toMatchObject({ currentKpiScore: 95, totalSalary: 700, incentiveTiers: tiers })
  expect(kpi.state.history).toHaveLength(1)
  expect(school.asked).not.toContain('dashboard/satpam')

  school.answers = { 'kpi/me': { currentKpiScore: 10, periodMonth: '2025-04' } }
  await kpi.loadProfileKpi()
  expect(kpi.state).toMatchObject({
    currentKpiScore: 10,
    totalSalary: null,
    kpiGrade: 'E',
    incentiveTiers: [],
  })
  app.container.dispose()
})

test('a newer answer about the pay replaces all of it, and none leaves it as it was', () => {
  const bonuses = { kpiBonus: 100_000, eventHonor: 50_000, kpiTierLabel: 'Hebat' }
  const payroll = { ...bonuses, shiftBreakdown: shifts, incentiveTiers: tiers }
  const before = read({ payroll })
  expect(applyReplies(before, { kpiMe: {}, ...none })).toMatchObject({
    totalSalary: 1_250_000,
    kpiBonus: 100_000,
    incentiveTiers: tiers,
  })
  expect(
    applyReplies(before, { kpiMe: {}, ...none, payroll: { baseSalary: 900, kpiBonus: 100 } }),
  ).toMatchObject({
    baseSalary: 900,
    totalSalary: null,
    eventHonor: null,
    shiftBreakdown: null,
    kpiTierLabel: null,
  })
  const dash = { estimatedSalary: 900, estimatedBonus: 200 }
  expect(estimateIncome(applyReplies(before, { kpiMe: {}, ...none, dash }))).toMatchObject({
    base: 700,
    total: 900,
  })
})

test('whoever looks again after midnight sees the new month', async () => {
  const { school, open } = await openPhone()
  const app = open()
  school.answers = { 'kpi/me': march, 'payrolls/detail': { totalSalary: 700 } }
  const lookAway = app.look()
  await vi.waitFor(() => expect(app.state.totalSalary).toBe(700))
  lookAway()

  school.answers = { 'kpi/me': { currentKpiScore: 100, periodMonth: '2025-04' } }
  app.look()
  await vi.waitFor(() => expect(app.state).toMatchObject({ currentKpiScore: 100, totalSalary: null }))
})

test('a score that stays open all day follows each synchronisation', async () => {
  const { school, open } = await openPhone()
  const app = open()
  school.answers = { 'kpi/me': march }
  app.look()
  await vi.waitFor(() => expect(app.state.currentKpiScore).toBe(90))
  school.answers = { 'kpi/me': { ...march, currentKpiScore: 95 } }
  const { stateAtom, state } = app.container.get(syncServiceProvider.notifier)
  app.container.set(stateAtom, { ...state, lastFullSyncAt: new Date() })
  await vi.waitFor(() => expect(app.state.currentKpiScore).toBe(95))
})

test('an answer that comes after the sign-out leaves no salary on the device', async () => {
  const { school, platform, open } = await openPhone()
  const { kpi, container } = open()
  const late = new Promise(resolve => setTimeout(() => resolve(march), 20))
  school.answers = { 'kpi/me': late, 'payrolls/detail': { totalSalary: 700 } }
  const loading = kpi.loadProfileKpi()
  container.get(sessionScopeProvider.notifier).close()
  await loading
  expect(kpi.state.totalSalary).toBeNull()
  expect(platform.preferences.entries.has(cacheKey)).toBe(false)
})
