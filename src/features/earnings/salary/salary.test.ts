import { expect, test } from 'vitest'
import type { PayrollDetail, ShiftPayBreakdown } from '@/core/kpi'
import { hasNoShift, payslipOf } from './pay'
import { tierRows } from './tiers'

const shifts = (morningCount: number): ShiftPayBreakdown => ({
  morningCount,
  morningSalary: 50_000,
  morningTotal: morningCount * 50_000,
  nightCount: 0,
  nightSalary: 60_000,
  nightTotal: 0,
})

test.each([
  ['an empty month', shifts(0), 0, true],
  ['shifts', shifts(3), null, false],
  ['attendance alone', shifts(0), 1, false],
  ['nothing reported', null, null, false],
])('no shift yet: %s', (_what, shiftBreakdown, attendCount, expected) => {
  expect(hasNoShift({ shiftBreakdown, attendCount })).toBe(expected)
})

const item = { periodMonth: '2025-02', kpiScore: 92.4, totalBonus: 150_000, totalSalary: 1_000_000 }
const linesOf = (detail: Partial<PayrollDetail> | null) =>
  payslipOf(item, detail as PayrollDetail | null).lines.map(({ label, amount }) => [label, amount])

test('a payslip tells what the school has reported', () => {
  const detail = {
    totalSalary: 1_090_000,
    kpiBonus: 100_000,
    eventHonor: 35_000,
    violationBonus: 0,
    kpiScore: 93,
    attendCount: 20,
    scheduledCount: 22,
    kpiGrade: 'A',
    shiftBreakdown: shifts(20),
  }
  expect(linesOf(detail)).toEqual([
    ['Shift Pagi (20 Shift @ Rp 50.000)', 1_000_000],
    ['Shift Malam (0 Shift @ Rp 60.000)', 0],
    ['Total Kehadiran', '20 dari 22 shift'],
    ['Bonus Kinerja KPI (93%)', 100_000],
    ['Honor Tugas Khusus / Event', 35_000],
  ])
  // The official total, though the lines make up more.
  expect(payslipOf(item, detail as PayrollDetail)).toMatchObject({ total: 1_090_000, grade: 'Grade A' })
  expect(linesOf({ ...detail, scheduledCount: 0 })).not.toContainEqual(['Total Kehadiran', expect.anything()])
})

test('a payslip without its detail does not invent shifts', () => {
  expect(linesOf(null)).toEqual([
    ['Total Akumulasi Shift', 850_000],
    ['Bonus Kinerja KPI (92%)', 150_000],
  ])
  expect(payslipOf(item, null)).toMatchObject({ total: 1_000_000, grade: '', isComplete: false })
})

test.each([
  [95, 'A+'],
  [94.995, 'A'],
  [90, 'A'],
  [80, 'B'],
  [70, 'C'],
  [60, 'D'],
  [59.995, 'E'],
  [0, 'E'],
  [100.5, undefined],
  [null, undefined],
])('a score of %s belongs to one tier: %s', (score, grade) => {
  const own = tierRows([], score).filter(({ isOwn }) => isOwn)
  expect(own.map(each => each.grade)).toEqual(grade ? [grade] : [])
})

test('tiers tell their range as the school writes it, the built-in ones with a comma', () => {
  const tier = (minScore: number, maxScore: number) => ({
    grade: 'X',
    incentive: 0,
    label: '',
    minScore,
    maxScore,
  })
  const sent = [tier(95, 100), tier(90, 94.99), tier(80, 89), tier(0, 59.99)]
  expect(tierRows(sent, null).map(({ range }) => range)).toEqual([
    '95 – 100',
    '90 – 94.99',
    '80 – 89',
    'Di bawah 60',
  ])
  expect(tierRows([], null)[1]).toMatchObject({ range: '90 – 94,99', incentive: 400_000 })
})
