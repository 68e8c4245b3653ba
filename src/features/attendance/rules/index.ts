export { applyPrayerSessionAnswer, type PrayerSession, parsePrayerSession, prayerStartFor } from './prayer'
export {
  type AttendanceStatus,
  attendedSantriIds,
  backfillNames,
  dedupeAttendanceRecords,
  type FaceProof,
  isAttended,
  needsNameBackfill,
  newAttendance,
} from './records'
export {
  attendanceStatusFor,
  decideScan,
  isAnotherDay,
  isLateForPrayer,
  type Scan,
  type ScanDecision,
} from './scan'
export { attendanceWindow, isAfterWindow, isBeforeWindow, openingTime } from './window'
