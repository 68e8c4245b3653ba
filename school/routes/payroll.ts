/*
 * Works out a guard's score and pay by month and serves them as KPI, history, payslip and
 * dashboard. countMonth counts the records, monthOf adds the status and keeps locked months,
 * monthsOf lines the months up, and payOf turns one month into money. Each route starts from
 * monthsOf, so their figures agree.
 */
import { Hono } from 'hono'
import type { Account } from '../data/accounts'
import { endOfShift } from '../data/duty'
import type { Fields } from '../fields'
import { allow, notFound, type Routes, type SchoolEnv } from '../http'
import type { School } from '../school'
import { atWib, shiftDate, wibDate } from '../time'

/**
 * The order matters: payOf takes the first tier whose minScore is reached, so the highest must
 * come first. maxScore plays no part in that choice.
 */
const tiers = [
  { grade: 'A+', minScore: 95, maxScore: 100, incentive: 900_000, label: 'Sangat Istimewa' },
  { grade: 'A', minScore: 90, maxScore: 94.99, incentive: 800_000, label: 'Sangat Baik' },
  { grade: 'B', minScore: 80, maxScore: 89.99, incentive: 650_000, label: 'Baik' },
  { grade: 'C', minScore: 70, maxScore: 79.99, incentive: 450_000, label: 'Cukup' },
  { grade: 'D', minScore: 60, maxScore: 69.99, incentive: 250_000, label: 'Kurang' },
  { grade: 'E', minScore: 0, maxScore: 59.99, incentive: 0, label: 'Perlu Pembinaan' },
]
/**
 * Pay for one attended shift.
 */
const shiftPay = { day: 50_000, night: 60_000 }
const taskHonor = 35_000
const violationIncentive = 5_000

interface Month {
  period: string
  /** Null until a shift of the month is over. */
  score: number | null
  /**
   * Attended shifts, the running one included.
   */
  dayShifts: number
  nightShifts: number
  /**
   * Shifts that are over, plus attended ones that are not over yet.
   */
  scheduled: number
  events: number
  violations: number
  patrols: number
  /**
   * The running month is a draft; a past one is calculated while late records may still change it,
   * and then locked.
   */
  status: 'draft' | 'calculated' | 'locked'
  /** What makes up the score, in percent. */
  parts?: { presence: number; rounds: number }
}

/** Months before the school's first day, the latest first. */
const pastMonths: Omit<Month, 'period' | 'status'>[] = [
  { score: 92.5, dayShifts: 16, nightShifts: 9, scheduled: 26, events: 2, violations: 3, patrols: 196 },
  { score: 88, dayShifts: 14, nightShifts: 10, scheduled: 26, events: 1, violations: 1, patrols: 180 },
  { score: 95.5, dayShifts: 17, nightShifts: 9, scheduled: 26, events: 3, violations: 4, patrols: 207 },
  { score: 84, dayShifts: 13, nightShifts: 9, scheduled: 25, events: 0, violations: 2, patrols: 168 },
  { score: 76.5, dayShifts: 12, nightShifts: 8, scheduled: 26, events: 1, violations: 0, patrols: 140 },
  { score: 58, dayShifts: 9, nightShifts: 5, scheduled: 26, events: 0, violations: 0, patrols: 96 },
]
/**
 * These must add up to 100, because the score divides the weighted sum by 100.
 */
const weights = { presence: 60, rounds: 40 }
const roundsPerShift = 8

/**
 * Steps back from the first day: 2025-03-01 less one day is 2025-02-28, which gives 2025-02.
 */
const monthBefore = (period: string) => shiftDate(`${period}-01`, -1).slice(0, 7)
/**
 * Every month has a 28th, and four days later is always the next month: 2025-01-28 gives
 * 2025-02-01, and 2025-02-28 gives 2025-03-04.
 */
const monthAfter = (period: string) => shiftDate(`${period}-28`, 4).slice(0, 7)

/** Counts a month from the guard's own records. The running shift is paid, but has no part in the score yet. */
function countMonth({ records, duty, now }: School, userId: string, period: string): Omit<Month, 'status'> {
  // Undefined for a record without a known schedule; own then goes by the WIB date of the record's
  // own time.
  const shiftOf = (item: Fields) => duty.schedules.find(({ id }) => id === item.scheduleId)
  // A round after midnight belongs to the evening on which its shift began.
  const own = (table: 'attendances' | 'patrols' | 'violations' | 'activityLogs', time: string) =>
    records[table]
      .all()
      .filter(
        item =>
          item.userId === userId &&
          item[time] &&
          (shiftOf(item)?.date ?? wibDate(new Date(String(item[time])))).startsWith(period),
      )
  // Records that lack the named time are left out, so an attendance without a check-in earns no
  // shift.
  const attended = own('attendances', 'checkInTime')
  const patrols = own('patrols', 'scanTime')
  // The shifts that the score is measured against: the guard's own in this month, days marked
  // libur excluded, and already ended.
  const over = duty.schedules.filter(
    schedule =>
      schedule.userId === userId &&
      schedule.status !== 'libur' &&
      schedule.date.startsWith(period) &&
      endOfShift(schedule) <= now(),
  )
  // Counts only records of ended shifts, so that the running shift cannot lift the score before it
  // is expected.
  const judged = (items: Fields[]) =>
    items.filter(item => over.some(({ id }) => id === item.scheduleId)).length
  // Extra rounds cannot lift a part above 100. Expected must not be 0, which the check on
  // over.length below ensures.
  const percent = (done: number, expected: number) => Math.min(100, Math.round((done * 100) / expected))
  // With 20 shifts over, 19 attended and 120 of 160 rounds made, presence is 95 and rounds 75. The
  // score is then (95 * 60 + 75 * 40) / 100 = 87. Without an ended shift this is false, and the
  // score becomes null.
  const parts = over.length > 0 && {
    presence: percent(judged(attended), over.length),
    rounds: percent(judged(patrols), over.length * roundsPerShift),
  }
  // An attendance whose schedule is unknown counts as a day shift.
  const nights = attended.filter(item => shiftOf(item)?.shiftId === 'shift-malam').length
  // For scheduled, the judged attendances are taken off so that none counts twice: 10 shifts over,
  // 9 of them attended, and one running make 10 + 10 - 9 = 11.
  return {
    period,
    score: parts
      ? Math.round((parts.presence * weights.presence + parts.rounds * weights.rounds) / 100)
      : null,
    dayShifts: attended.length - nights,
    nightShifts: nights,
    scheduled: over.length + attended.length - judged(attended),
    events: own('activityLogs', 'timestamp').filter(item => item.activityType === 'SPECIAL_TASK_OUT').length,
    violations: own('violations', 'timestamp').length,
    patrols: patrols.length,
    ...(parts && { parts }),
  }
}

/**
 * For 16 day and 9 night shifts, score 92.5, 2 events and 3 violations, the base is 800,000 +
 * 540,000 = 1,340,000. The bonus is 800,000 + 70,000 + 15,000 = 885,000, and the total 2,225,000.
 */
function payOf(month: Month) {
  const { score } = month
  // Null needs its own case: in a comparison it counts as 0 and would land in grade E.
  const tier = score === null ? undefined : tiers.find(({ minScore }) => score >= minScore)
  const shiftBreakdown = {
    morningCount: month.dayShifts,
    morningSalary: shiftPay.day,
    morningTotal: month.dayShifts * shiftPay.day,
    nightCount: month.nightShifts,
    nightSalary: shiftPay.night,
    nightTotal: month.nightShifts * shiftPay.night,
  }
  const baseSalary = shiftBreakdown.morningTotal + shiftBreakdown.nightTotal
  // Without a paid shift there is no incentive, whatever the score; event and violation money is
  // still added.
  const kpiBonus = baseSalary > 0 ? (tier?.incentive ?? 0) : 0
  const eventHonor = month.events * taskHonor
  const violationBonus = month.violations * violationIncentive
  const totalBonus = kpiBonus + eventHonor + violationBonus
  return {
    // There is no score before a shift is over.
    ...(tier && { kpiScore: score, kpiGrade: tier.grade, kpiTierLabel: tier.label }),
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
  // Fixed when the routes are set up. Months from here on are counted from records, earlier ones
  // come from pastMonths.
  const firstPeriod = wibDate(school.now()).slice(0, 7)
  /** What has been paid stays as it was, also when a tablet delivers a forgotten shift. */
  const locked = new Map<string, Month>()

  const monthOf = (userId: string, period: string): Month => {
    // Periods are YYYY-MM, so comparing them as text follows the calendar.
    const isPast = period < wibDate(school.now()).slice(0, 7)
    // Devices that were offline at the end of the month have two days to send their records.
    const isLocked = isPast && school.now() >= atWib(`${monthAfter(period)}-03`)
    const key = `${userId} ${period}`
    const known = isLocked ? locked.get(key) : undefined
    if (known) return known
    const month: Month = {
      ...countMonth(school, userId, period),
      status: isLocked ? 'locked' : isPast ? 'calculated' : 'draft',
    }
    // The count is kept from the first request that finds the month locked; later requests get
    // that same object, for as long as these routes live.
    if (isLocked) locked.set(key, month)
    return month
  }

  /** The running month and those before it, the latest first. */
  const monthsOf = ({ id, assignments }: Account): [Month, ...Month[]] => {
    // This variable walks back through both steps below, so the counted months must come before
    // the fixed ones. With a first period of 2025-01 and now 2025-03, the loop adds 2025-02 and
    // 2025-01, and pastMonths fill 2024-12 back to 2024-07.
    let period = wibDate(school.now()).slice(0, 7)
    const current = monthOf(id, period)
    const counted: Month[] = []
    while (period > firstPeriod) {
      period = monthBefore(period)
      counted.push(monthOf(id, period))
    }
    const isGuard = assignments.some(({ role }) => role === 'satpam')
    const fixed = (isGuard ? pastMonths : []).map((month): Month => {
      // Each call moves the shared period one month back, so the rows must be taken in their
      // order.
      period = monthBefore(period)
      return { ...month, period, status: 'locked' }
    })
    return [current, ...counted, ...fixed]
  }

  return new Hono<SchoolEnv>()
    .get('/kpi/me', guards, c => {
      const [month] = monthsOf(c.get('session').account)
      const { period: periodMonth, status, score, parts } = month
      // There is no score before the month's first shift is over.
      if (!parts) return c.json({ periodMonth, status })
      return c.json({
        currentKpiScore: score,
        grade: payOf(month).kpiGrade,
        status,
        periodMonth,
        evaluasiCatatan: null,
        kpiBreakdown: [
          {
            key: 'absen',
            label: 'Kehadiran Shift',
            score: parts.presence,
            weight: weights.presence,
            count: month.dayShifts + month.nightShifts,
            unit: 'shift',
            icon: 'calendar_today',
          },
          {
            key: 'patroli',
            label: 'Patroli Pos',
            score: parts.rounds,
            weight: weights.rounds,
            count: month.patrols,
            unit: 'scan',
            icon: 'qr_code_scanner',
          },
        ],
      })
    })

    .get('/kpi/me/history', guards, c => {
      // Leaves out the running month, which monthsOf puts first.
      const [, ...past] = monthsOf(c.get('session').account)
      return c.json({
        data: past.map(month => {
          const { kpiGrade, totalBonus, totalSalary } = payOf(month)
          return {
            periodMonth: month.period,
            kpiScore: month.score,
            finalScore: month.score,
            grade: kpiGrade,
            status: month.status,
            totalBonus,
            totalSalary,
          }
        }),
      })
    })

    .get('/payrolls/detail', guards, c => {
      const months = monthsOf(c.get('session').account)
      // Without a period, the slip is that of the running month.
      const wanted = c.req.query('period') ?? months[0].period
      const month = months.find(({ period }) => period === wanted)
      if (!month) throw notFound('Slip gaji')
      return c.json({
        periodMonth: month.period,
        ...payOf(month),
        attendCount: month.dayShifts + month.nightShifts,
        scheduledCount: month.scheduled,
        isEstimated: month.status !== 'locked',
        incentiveTiers: tiers,
      })
    })

    .get('/dashboard/satpam', guards, c => {
      // Until a shift of the month is over, there is no grade, and the salary holds no incentive.
      const [month] = monthsOf(c.get('session').account)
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
