import { AttendanceModel, type LocalDatabase, PatrolModel } from '@/core/database'
import { applyByLocalId, readEach } from './device-records'
import { lastOfEach, matchStored } from './renew'
import type { ServerRecord } from './server-record'

const dutyKey = ({ userId, scheduleId }: AttendanceModel) => (scheduleId ? `${userId}|${scheduleId}` : null)

/**
 * Stores the guards' check-ins that the school knows; false when none could be read. Each duty keeps only one, even if
 * several devices recorded it.
 */
export async function applyRecentAttendances(
  db: LocalDatabase,
  list: readonly unknown[],
  now = new Date(),
): Promise<boolean> {
  if (list.length === 0) return true
  const { attendanceCollection } = db
  const answered = readEach(list, from => readAttendance(from, now))
  // If a duty comes several times, the copy that tells when the guard left is kept.
  const records = lastOfEach(
    answered.toSorted((a, b) => Number(a.checkOutTime !== null) - Number(b.checkOutTime !== null)),
    each => dutyKey(each) ?? each.localId,
  )
  await attendanceCollection.write(async () => {
    const stored = await attendanceCollection.all()
    const matches = matchStored(records, stored, [each => each.localId, dutyKey])
    const renewed = records.flatMap(record => {
      const old = matches.get(record)
      if (!old) return record
      if (!old.synced) return []
      // A copy from another device may lack the check-out.
      const isSame = old.localId === record.localId
      const checkOutTime = record.checkOutTime ?? (isSame ? null : old.checkOutTime)
      return { ...record, id: old.id, localId: old.localId, checkOutTime }
    })
    await attendanceCollection.putAll(renewed)
  })
  return records.length > 0
}

function readAttendance(from: ServerRecord, now: Date): AttendanceModel | null {
  const localId = from.id('id', 'localId')
  const userId = from.id('userId')
  if (!localId || !userId) return null
  const checkInTime = from.date('checkInTime')
  return AttendanceModel.whole({
    localId,
    userId,
    scheduleId: from.id('scheduleId') || null,
    checkInTime,
    checkOutTime: from.date('checkOutTime'),
    status: from.form('status') ?? 'hadir',
    gpsLat: from.number('gpsLat'),
    gpsLng: from.number('gpsLng'),
    radiusValid: from.flag('radiusValid') ?? true,
    createdAt: checkInTime ?? now,
    synced: true,
  })
}

/**
 * Stores the patrol scans that the school knows; false when none could be read. What the answer leaves out stays
 * as it is stored.
 */
export function applyRecentPatrols(
  db: LocalDatabase,
  list: readonly unknown[],
  now = new Date(),
): Promise<boolean> {
  const { patrolCollection } = db
  return applyByLocalId(patrolCollection, list, (from, localId, old) => {
    const scanTime = from.date('scanTime') ?? old?.scanTime ?? now
    return PatrolModel.whole({
      localId,
      userId: from.form('userId') ?? old?.userId ?? '',
      postId: from.form('postId') ?? old?.postId ?? '',
      postName: from.form('postName') ?? old?.postName ?? 'Pos Patroli',
      scheduleId: from.id('scheduleId') || old?.scheduleId || null,
      postScheduleId: from.id('postScheduleId') || old?.postScheduleId || null,
      scanTime,
      isSopChecked: from.flag('isSopChecked') ?? old?.isSopChecked ?? false,
      notes: from.form('notes') ?? old?.notes ?? null,
      gpsLat: from.number('gpsLat') ?? old?.gpsLat ?? null,
      gpsLng: from.number('gpsLng') ?? old?.gpsLng ?? null,
      radiusValid: from.flag('radiusValid') ?? old?.radiusValid ?? true,
      createdAt: scanTime,
      synced: true,
    })
  })
}
