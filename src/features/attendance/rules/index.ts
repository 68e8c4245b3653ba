export { applyPrayerSessionAnswer, type PrayerSession, parsePrayerSession, prayerStartFor } from './prayer'
export {
  attendedSantriIds,
  backfillNames,
  dedupeAttendanceRecords,
  isAttended,
  needsNameBackfill,
} from './records'
export {
  type AttendanceStatus,
  attendanceStatusFor,
  decideScan,
  isAnotherDay,
  type Scan,
  type ScanDecision,
} from './scan'
export { attendanceWindow, isAfterWindow, isBeforeWindow, openingTime } from './window'
