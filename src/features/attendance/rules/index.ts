export { applyPrayerSessionAnswer, type PrayerSession, parsePrayerSession } from './prayer'
export {
  attendedSantriIds,
  backfillNames,
  dedupeAttendanceRecords,
  type FaceProof,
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
