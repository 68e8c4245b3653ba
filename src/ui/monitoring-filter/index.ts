export {
  countActiveFilters,
  isInPeriod,
  isThisMonthPeriod,
  isTodayPeriod,
  type MonitoringFilter,
  type Period,
  thisMonth,
  thisMonthFilter,
  today,
} from './filter'
export { MonitoringFilterBar } from './MonitoringFilterBar'
export type { FilterChoices } from './MonitoringFilterSheet'
