export { gradeLabel, gradeOf } from './grade'
export { type EstimatedIncome, estimateIncome } from './income'
export { ProfileKpiNotifier, profileKpiProvider } from './notifier'
export type {
  IncentiveTier,
  PayrollHistoryItem,
  ProfileKpiBreakdownItem,
  ProfileKpiState,
  ShiftPayBreakdown,
} from './state'
export type { PayrollDetail } from './summary'
