export {
  countActiveFilters,
  isInPeriod,
  isThisMonthPeriod,
  isTodayPeriod,
  type MonitoringFilter,
  thisMonthFilter,
} from './filter'
export { MonitoringFilterBar } from './MonitoringFilterBar'
export type { FilterChoices } from './MonitoringFilterSheet'
