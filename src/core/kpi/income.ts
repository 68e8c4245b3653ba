import type { ProfileKpiState, ShiftPayBreakdown } from './state'

/** What a month pays, in rupiah. The parts make up the total. */
export interface EstimatedIncome {
  /** Null where the school does not tell the shifts apart. */
  readonly shifts: ShiftPayBreakdown | null
  readonly base: number
  readonly kpiIncentive: number
  readonly eventHonor: number
  readonly violationIncentive: number
  /** The last three together. */
  readonly bonus: number
  readonly total: number
}

type Reported = Partial<
  Pick<
    ProfileKpiState,
    | 'shiftBreakdown'
    | 'baseSalary'
    | 'totalSalary'
    | 'totalBonus'
    | 'kpiBonus'
    | 'eventHonor'
    | 'violationBonus'
  >
>

/** Null while the school has said nothing about the pay: no sum is better than a wrong one. */
export function estimateIncome(month: Reported): EstimatedIncome | null {
  const eventHonor = month.eventHonor ?? 0
  const violationIncentive = month.violationBonus ?? 0
  // The sum of all bonuses holds the other two already.
  const kpiIncentive =
    month.kpiBonus ?? Math.max(0, (month.totalBonus ?? 0) - eventHonor - violationIncentive)
  const bonus = kpiIncentive + eventHonor + violationIncentive
  const shifts = month.shiftBreakdown ?? null
  const base = shifts ? shifts.morningTotal + shifts.nightTotal : (month.baseSalary ?? less(month, bonus))
  if (base === null) return null
  return { shifts, base, kpiIncentive, eventHonor, violationIncentive, bonus, total: base + bonus }
}

const less = ({ totalSalary = null }: Reported, bonus: number) =>
  totalSalary === null || totalSalary < bonus ? null : totalSalary - bonus
