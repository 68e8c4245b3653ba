import { Hono } from 'hono'
import type { Account } from '../data/accounts'
import { allow, notFound, type Routes, type SchoolEnv } from '../http'
import type { School } from '../school'
import { day, shiftDate, wibDate } from '../time'

const tiers = [
  { grade: 'A+', minScore: 95, maxScore: 100, incentive: 900_000, label: 'Sangat Istimewa' },
  { grade: 'A', minScore: 90, maxScore: 94.99, incentive: 800_000, label: 'Sangat Baik' },
  { grade: 'B', minScore: 80, maxScore: 89.99, incentive: 650_000, label: 'Baik' },
  { grade: 'C', minScore: 70, maxScore: 79.99, incentive: 450_000, label: 'Cukup' },
  { grade: 'D', minScore: 60, maxScore: 69.99, incentive: 250_000, label: 'Kurang' },
  { grade: 'E', minScore: 0, maxScore: 59.99, incentive: 0, label: 'Perlu Pembinaan' },
]
const shiftPay = { day: 50_000, night: 60_000 }
const taskHonor = 35_000
const violationIncentive = 5_000

interface Month {
  period: string
  score: number
  dayShifts: number
  nightShifts: number
  scheduled: number
  events: number
  violations: number
  patrols: number
}

/** Months before the school's records begin, the latest first. */
const pastMonths: Omit<Month, 'period'>[] = [
  { score: 92.5, dayShifts: 16, nightShifts: 9, scheduled: 26, events: 2, violations: 3, patrols: 196 },
  { score: 88, dayShifts: 14, nightShifts: 10, scheduled: 26, events: 1, violations: 1, patrols: 180 },
  { score: 95.5, dayShifts: 17, nightShifts: 9, scheduled: 26, events: 3, violations: 4, patrols: 207 },
  { score: 84, dayShifts: 13, nightShifts: 9, scheduled: 25, events: 0, violations: 2, patrols: 168 },
  { score: 76.5, dayShifts: 12, nightShifts: 8, scheduled: 26, events: 1, violations: 0, patrols: 140 },
  { score: 58, dayShifts: 9, nightShifts: 5, scheduled: 26, events: 0, violations: 0, patrols: 96 },
]

const monthBefore = (period: string) => shiftDate(`${period}-01`, -1).slice(0, 7)

/** The running month as the guard's own records tell it: presence counts 60 percent, rounds 40. */
function currentMonth({ records, duty, now }: School, { id }: Account): Month {
  const period = wibDate(now()).slice(0, 7)
  const own = (table: 'attendances' | 'patrols' | 'violations' | 'activityLogs', time: string) =>
    records[table]
      .all()
      .filter(
        item => item.userId === id && item[time] && wibDate(new Date(String(item[time]))).startsWith(period),
      )
  const attended = own('attendances', 'checkInTime')
  const yesterday = wibDate(new Date(now().getTime() - day))
  const due = duty.schedules.filter(
    ({ userId, status, date }) =>
      userId === id && status !== 'libur' && date.startsWith(period) && date <= yesterday,
  )
  const nights = attended.filter(
    item => duty.schedules.find(schedule => schedule.id === item.scheduleId)?.shiftId === 'shift-malam',
  ).length
  const patrols = own('patrols', 'scanTime').length
  const share = (done: number, expected: number) => (expected > 0 ? Math.min(1, done / expected) : 1)
  return {
    period,
    score: Math.round(60 * share(attended.length, due.length) + 40 * share(patrols, due.length * 8)),
    dayShifts: attended.length - nights,
    nightShifts: nights,
    scheduled: Math.max(due.length, attended.length),
    events: own('activityLogs', 'timestamp').filter(item => item.activityType === 'SPECIAL_TASK_OUT').length,
    violations: own('violations', 'timestamp').length,
    patrols,
  }
}

function monthsOf(school: School, account: Account): [Month, ...Month[]] {
  const current = currentMonth(school, account)
  let { period } = current
  const past = pastMonths.map(month => {
    period = monthBefore(period)
    return { ...month, period }
  })
  return [current, ...past]
}

function payOf(month: Month) {
  const tier = tiers.find(({ minScore }) => month.score >= minScore)
  const shiftBreakdown = {
    morningCount: month.dayShifts,
    morningSalary: shiftPay.day,
    morningTotal: month.dayShifts * shiftPay.day,
    nightCount: month.nightShifts,
    nightSalary: shiftPay.night,
    nightTotal: month.nightShifts * shiftPay.night,
  }
  const baseSalary = shiftBreakdown.morningTotal + shiftBreakdown.nightTotal
  const kpiBonus = tier?.incentive ?? 0
  const eventHonor = month.events * taskHonor
  const violationBonus = month.violations * violationIncentive
  const totalBonus = kpiBonus + eventHonor + violationBonus
  return {
    kpiGrade: tier?.grade ?? 'E',
    kpiTierLabel: tier?.label ?? '',
    shiftBreakdown,
    baseSalary,
    kpiBonus,
    eventHonor,
    violationBonus,
    totalBonus,
    totalSalary: baseSalary + totalBonus,
  }
}

export const payroll: Routes = school => {
  const guards = allow('satpam', 'admin')
  return new Hono<SchoolEnv>()
    .get('/kpi/me', guards, c => {
      const [month] = monthsOf(school, c.get('session').account)
      const attended = month.dayShifts + month.nightShifts
      const percent = (done: number, expected: number) =>
        expected > 0 ? Math.min(100, Math.round((done * 100) / expected)) : 100
      return c.json({
        currentKpiScore: month.score,
        grade: payOf(month).kpiGrade,
        status: 'draft',
        periodMonth: month.period,
        evaluasiCatatan: null,
        kpiBreakdown: [
          {
            key: 'absen',
            label: 'Kehadiran Shift',
            score: percent(attended, month.scheduled),
            weight: 60,
            count: attended,
            unit: 'shift',
            icon: 'calendar_today',
          },
          {
            key: 'patroli',
            label: 'Patroli Pos',
            score: percent(month.patrols, month.scheduled * 8),
            weight: 40,
            count: month.patrols,
            unit: 'scan',
            icon: 'qr_code_scanner',
          },
        ],
      })
    })

    .get('/kpi/me/history', guards, c => {
      const [, ...past] = monthsOf(school, c.get('session').account)
      return c.json({
        data: past.map(month => {
          const { kpiGrade, totalBonus, totalSalary } = payOf(month)
          return {
            periodMonth: month.period,
            kpiScore: month.score,
            finalScore: month.score,
            grade: kpiGrade,
            status: 'locked',
            totalBonus,
            totalSalary,
          }
        }),
      })
    })

    .get('/payrolls/detail', guards, c => {
      const months = monthsOf(school, c.get('session').account)
      const wanted = c.req.query('period') ?? months[0].period
      const month = months.find(({ period }) => period === wanted)
      if (!month) throw notFound('Slip gaji')
      return c.json({
        periodMonth: month.period,
        kpiScore: month.score,
        ...payOf(month),
        attendCount: month.dayShifts + month.nightShifts,
        scheduledCount: month.scheduled,
        isEstimated: month === months[0],
        incentiveTiers: tiers,
      })
    })

    .get('/dashboard/satpam', guards, c => {
      const [month] = monthsOf(school, c.get('session').account)
      const { totalSalary, baseSalary, totalBonus, kpiGrade, shiftBreakdown } = payOf(month)
      return c.json({
        estimatedSalary: totalSalary,
        basicSalary: baseSalary,
        estimatedBonus: totalBonus,
        grade: kpiGrade,
        shiftBreakdown,
      })
    })
}
