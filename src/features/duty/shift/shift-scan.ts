import { AttendanceModel, type ScheduleModel } from '@/core/database'
import { refused, type ScanOutcome } from '../outcome'
import { coordinatesOf, type ScanPosition } from '../position'
import { type Scanner, saveActivityLogRecord } from '../records'
import { judgeShiftScan, settledShift } from './rules'

const FAKED = '⚠️ Terdeteksi Lokasi Palsu (Mock Location / Fake GPS)!\nPresensi dibatalkan demi keamanan data.'

/** Checks a guard in to a shift, or out of it, wherever that is. `hint` follows an answer that records nothing. */
export async function recordShiftScan(
  scanner: Scanner,
  schedule: ScheduleModel,
  isCheckIn: boolean,
  position: ScanPosition,
  hint = '',
): Promise<ScanOutcome> {
  if (position === 'faked') return refused(FAKED)
  const { db, userId, now } = scanner
  const { attendanceCollection, activityLogCollection } = db.database
  const { serverId: scheduleId } = schedule
  return db.database.write([attendanceCollection, activityLogCollection], async () => {
    // The synchronisation may have brought a scan from another device since the code was read.
    const known = scheduleId ? await db.findShiftAttendance(scheduleId, userId) : null
    const settled = settledShift(isCheckIn, schedule, known, now)
    if (settled) return { ...settled, message: settled.message + hint }

    const { status, activityType, notes, ...outcome } = judgeShiftScan(isCheckIn, schedule, now)
    const place = coordinatesOf(position)
    const attendance =
      known ??
      AttendanceModel.create({
        ...place,
        localId: crypto.randomUUID(),
        userId,
        scheduleId,
        radiusValid: true,
        status: 'hadir',
        createdAt: now,
        synced: false,
      })
    await attendanceCollection.put({
      ...attendance,
      ...(isCheckIn ? { checkInTime: now } : { checkOutTime: now }),
      ...(status && { status }),
      synced: false,
    })
    await saveActivityLogRecord(scanner, { scheduleId, activityType, notes, radiusValid: true, ...place })
    return { ...outcome, isStored: true }
  })
}
