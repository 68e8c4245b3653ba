import type { ProfileKpiState } from '@/core/kpi'

export type Tone = 'good' | 'fair' | 'poor'

export function scoreLabel(score: number): string {
  if (score >= 90) return 'Sangat Baik'
  return score >= 80 ? 'Baik' : 'Cukup'
}

export function toneOf(score: number): Tone {
  if (score >= 90) return 'good'
  return score >= 75 ? 'fair' : 'poor'
}

export interface EstimatedIncome {
  readonly shifts: number
  readonly base: number
  readonly bonus: number
}

/** What the running month would pay if it ended now. */
export function estimateIncome(kpi: ProfileKpiState): EstimatedIncome {
  const { shiftBreakdown: shifts, baseSalary, kpiBonus, totalBonus, eventHonor, violationBonus } = kpi
  return {
    shifts: shifts ? shifts.morningCount + shifts.nightCount : 0,
    base: shifts ? shifts.morningTotal + shifts.nightTotal : (baseSalary ?? 0),
    bonus: (kpiBonus ?? totalBonus ?? 0) + (eventHonor ?? 0) + (violationBonus ?? 0),
  }
}
