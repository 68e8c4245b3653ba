import {
  type EstimatedIncome,
  estimateIncome,
  type PayrollDetail,
  type PayrollHistoryItem,
  type ProfileKpiState,
} from '@/core/kpi'
import { formatRupiahSymbol, roundHalfAway } from '@/core/numbers'
import type { AmountLine } from '@/ui/details'

/** A month without reported counts may have shifts all the same, so only counts of 0 make it empty. */
export function hasNoShift({
  shiftBreakdown: shifts,
  attendCount,
}: Pick<ProfileKpiState, 'shiftBreakdown' | 'attendCount'>): boolean {
  const counts = [shifts && shifts.morningCount + shifts.nightCount, attendCount].filter(
    count => count !== null,
  )
  return counts.length > 0 && counts.every(count => count === 0)
}

/** The lines of a month's pay. `attendance` is added where it is known. */
export function payLines(income: EstimatedIncome, kpiLabel: string, attendance?: string): AmountLine[] {
  const { shifts, base, kpiIncentive, eventHonor, violationIncentive } = income
  const line = (name: string, count: number, pay: number, amount: number) => ({
    label: `${name} (${count} Shift @ ${formatRupiahSymbol(pay)})`,
    amount,
  })
  const extras = [
    { label: 'Honor Tugas Khusus / Event', amount: eventHonor, isBonus: true },
    { label: 'Insentif Catat Pelanggaran', amount: violationIncentive, isBonus: true },
  ]
  return [
    ...(shifts
      ? [
          line('Shift Pagi', shifts.morningCount, shifts.morningSalary, shifts.morningTotal),
          line('Shift Malam', shifts.nightCount, shifts.nightSalary, shifts.nightTotal),
        ]
      : [{ label: 'Total Akumulasi Shift', amount: base }]),
    ...(attendance ? [{ label: 'Total Kehadiran', amount: attendance }] : []),
    { label: kpiLabel, amount: kpiIncentive, isBonus: true },
    ...extras.filter(({ amount }) => amount > 0),
  ]
}

export interface Payslip {
  /** "Grade A (Sangat Baik)" */
  readonly grade: string
  readonly lines: readonly AmountLine[]
  /** What the school has paid, even if the lines do not add up to it. */
  readonly total: number
  readonly isComplete: boolean
}

/** Takes a figure from the list of months if the official detail lacks it or could not be loaded. */
export function payslipOf(item: PayrollHistoryItem, detail: PayrollDetail | null): Payslip {
  const total = detail?.totalSalary ?? item.totalSalary
  const income = estimateIncome({ ...detail, totalBonus: item.totalBonus, totalSalary: total })
  const { attendCount, scheduledCount, kpiGrade, kpiTierLabel } = detail ?? {}
  const score = roundHalfAway(detail?.kpiScore ?? item.kpiScore)
  const attendance = attendCount && scheduledCount ? `${attendCount} dari ${scheduledCount} shift` : undefined
  return {
    grade: kpiGrade ? `Grade ${kpiGrade}${kpiTierLabel ? ` (${kpiTierLabel})` : ''}` : '',
    lines: income ? payLines(income, `Bonus Kinerja KPI (${score}%)`, attendance) : [],
    total,
    isComplete: detail !== null,
  }
}
