export { ProfileKpiNotifier, profileKpiProvider } from './notifier'
export type {
  IncentiveTier,
  PayrollHistoryItem,
  ProfileKpiBreakdownItem,
  ProfileKpiState,
  ShiftPayBreakdown,
} from './state'
