export interface ProfileKpiState {
  /** 0 to 100. */
  readonly currentKpiScore: number | null
  /** Amounts are rupiah of the running month. */
  readonly totalSalary: number | null
  readonly baseSalary: number | null
  readonly totalBonus: number | null
  readonly kpiBonus: number | null
  readonly eventHonor: number | null
  readonly violationBonus: number | null
  readonly attendCount: number | null
  readonly scheduledCount: number | null
  readonly isEstimated: boolean | null
  readonly shiftBreakdown: ShiftPayBreakdown | null
  /** "2025-03" */
  readonly periodMonth: string | null
  readonly kpiBreakdown: readonly ProfileKpiBreakdownItem[]
  /** Past months, in the school's order. */
  readonly history: readonly PayrollHistoryItem[]
  /** The school has not sent the past months yet, so an empty `history` does not mean that there are none. */
  readonly isHistoryMissing: boolean
  readonly incentiveTiers: readonly IncentiveTier[]
  readonly kpiGrade: string | null
  readonly kpiTierLabel: string | null
  /** The school has answered, perhaps without a figure, as for a new guard. */
  readonly isAnswered: boolean
  /** It has said something about the pay of this month. */
  readonly isPayAnswered: boolean
  /** Nothing is there to show yet. */
  readonly loading: boolean
  /** Why there is nothing to show. */
  readonly error: string | null
}

/** One part of the score. */
export interface ProfileKpiBreakdownItem {
  readonly label: string
  readonly score: number
  /** Percent of the whole score. */
  readonly weight: number
  readonly count: number
  readonly unit: string
  readonly icon: string
}

export interface ShiftPayBreakdown {
  readonly morningCount: number
  readonly morningSalary: number
  readonly morningTotal: number
  readonly nightCount: number
  readonly nightSalary: number
  readonly nightTotal: number
}

export interface IncentiveTier {
  readonly grade: string
  readonly minScore: number
  readonly maxScore: number
  readonly incentive: number
  readonly label: string
}

export interface PayrollHistoryItem {
  readonly periodMonth: string
  readonly kpiScore: number
  readonly totalBonus: number
  readonly totalSalary: number
}

export const initialProfileKpiState: ProfileKpiState = {
  currentKpiScore: null,
  totalSalary: null,
  baseSalary: null,
  totalBonus: null,
  kpiBonus: null,
  eventHonor: null,
  violationBonus: null,
  attendCount: null,
  scheduledCount: null,
  isEstimated: null,
  shiftBreakdown: null,
  periodMonth: null,
  kpiBreakdown: [],
  history: [],
  isHistoryMissing: false,
  incentiveTiers: [],
  kpiGrade: null,
  kpiTierLabel: null,
  isAnswered: false,
  isPayAnswered: false,
  loading: false,
  error: null,
}
