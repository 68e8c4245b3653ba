export { applyPrayerSessionAnswer, type PrayerSession, parsePrayerSession } from './prayer'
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
export { isAfterWindow, isBeforeWindow } from './window'
