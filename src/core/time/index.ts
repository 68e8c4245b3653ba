export {
  formatClock,
  formatClockMinutes,
  formatDateShortId,
  formatDateText,
  formatDateTimeWib,
  formatLongDateId,
  formatWib,
  formatYmd,
  indonesianDayName,
  weekDays,
} from './format'
export {
  type DayRange,
  type Period,
  periodeFilters,
  periodeLabel,
  periodTest,
} from './periods'
export { parseClockMinutes, parseDateKey, parseYmdDate, readInstant } from './read'
export { DAY, dayWindow, HOUR, MINUTE, toWib, WibTime, wibToUtc } from './wib'
