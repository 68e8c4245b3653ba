export {
  formatDateShortId,
  formatDateTimeWib,
  formatLongDateId,
  formatWib,
  formatYmd,
  indonesianDayName,
} from './format'
export { parseClockMinutes, parseDateKey, parseYmdDate, readInstant } from './read'
export { dayWindow, toWib, WibTime, wibToUtc } from './wib'
