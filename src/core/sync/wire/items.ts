import type {
  AbsensiModel,
  ActivityLogModel,
  AttendanceModel,
  BukuTamuModel,
  IzinKeluarModel,
  PatrolModel,
  PelanggaranModel,
  ScreenTimeLogModel,
} from '@/core/database'
import { toWib } from '@/core/time'

/** What goes to the school for one record. A record counts as sent only while it still gives the same item. */
export type UploadItem = Readonly<Record<string, string | number | boolean | null>>

type InJson<V> = V extends Date ? string : V

/**
 * Makes the compiler ask for every property of a record. Otherwise a new one might never be sent, although its record
 * counts as sent. `Home` lists the properties that stay on the device, `Names` those that the school calls something
 * else.
 */
export type ItemOf<R, Home extends keyof R = never, Names = { localId: 'id' }> = Readonly<{
  [P in Exclude<keyof R, Home | 'id' | 'synced' | 'isSynced'> as P extends keyof Names
    ? Names[P] & string
    : P]: InJson<R[P]>
}>

export function hasLocalId(record: { localId: string | null }): boolean {
  return record.localId !== null && record.localId !== ''
}

export function toUtcIsoText(instant: Date): string {
  return instant.toISOString()
}

const timeOrNull = (instant: Date | null) => instant && toUtcIsoText(instant)

export const attendanceUploadItem = (record: AttendanceModel): ItemOf<AttendanceModel, 'createdAt'> => ({
  id: record.localId,
  userId: record.userId,
  scheduleId: record.scheduleId,
  checkInTime: timeOrNull(record.checkInTime),
  checkOutTime: timeOrNull(record.checkOutTime),
  status: record.status,
  gpsLat: record.gpsLat,
  gpsLng: record.gpsLng,
  radiusValid: record.radiusValid,
})

export const patrolUploadItem = (record: PatrolModel): ItemOf<PatrolModel, 'createdAt'> => ({
  id: record.localId,
  userId: record.userId,
  postId: record.postId,
  scheduleId: record.scheduleId,
  postScheduleId: record.postScheduleId,
  postName: record.postName,
  scanTime: toUtcIsoText(record.scanTime),
  isSopChecked: record.isSopChecked,
  notes: record.notes,
  gpsLat: record.gpsLat,
  gpsLng: record.gpsLng,
  radiusValid: record.radiusValid,
})

export const activityLogUploadItem = (record: ActivityLogModel): ItemOf<ActivityLogModel, 'createdAt'> => ({
  id: record.localId,
  userId: record.userId,
  scheduleId: record.scheduleId,
  postId: record.postId,
  specialTaskId: record.specialTaskId,
  activityType: record.activityType,
  timestamp: toUtcIsoText(record.timestamp),
  gpsLat: record.gpsLat,
  gpsLng: record.gpsLng,
  distanceMeters: record.distanceMeters,
  radiusValid: record.radiusValid,
  deviceId: record.deviceId,
  notes: record.notes,
})

/** Names no user: the school counts every log as the signed-in person's. */
export const screenTimeLogUploadItem = (
  record: ScreenTimeLogModel,
): ItemOf<ScreenTimeLogModel, 'userId' | 'updatedAt'> => ({
  id: record.localId,
  scheduleId: record.scheduleId,
  date: record.date,
  shiftInTime: timeOrNull(record.shiftInTime),
  shiftOutTime: timeOrNull(record.shiftOutTime),
  activeSeconds: record.activeSeconds,
  limitSeconds: record.limitSeconds,
  isExceeded: record.isExceeded,
  warningCount: record.warningCount,
  createdAt: timeOrNull(record.createdAt),
})

export const bukuTamuUploadItem = (record: BukuTamuModel): ItemOf<BukuTamuModel, 'createdAt'> => ({
  id: record.localId,
  userId: record.userId,
  guestName: record.guestName,
  purpose: record.purpose,
  studentName: record.studentName,
  entryTime: toUtcIsoText(record.entryTime),
  exitTime: timeOrNull(record.exitTime),
})

export const izinKeluarUploadItem = (
  record: IzinKeluarModel,
): ItemOf<IzinKeluarModel, 'studentKamar' | 'createdAt'> => ({
  id: record.localId,
  userId: record.userId,
  studentId: record.studentId,
  studentName: record.studentName,
  reason: record.reason,
  exitTime: toUtcIsoText(record.exitTime),
  estimatedReturnTime: toUtcIsoText(record.estimatedReturnTime),
  actualReturnTime: timeOrNull(record.actualReturnTime),
  status: record.status,
})

export const pelanggaranUploadItem = (
  record: PelanggaranModel,
): ItemOf<PelanggaranModel, 'studentName' | 'studentKamar' | 'createdAt'> => ({
  id: record.localId,
  userId: record.userId,
  studentId: record.studentId,
  ruleId: record.ruleId,
  ruleName: record.ruleName,
  points: record.points,
  sanctionDesc: record.sanctionDesc,
  timestamp: toUtcIsoText(record.timestamp),
  sanctionStatus: record.sanctionStatus,
  buktiFoto: record.buktiFoto,
})

interface AbsensiNames {
  santriServerId: 'siswaId'
  kegiatanServerId: 'kegiatanId'
}
type AbsensiItem = ItemOf<AbsensiModel, 'namaKamar' | 'createdAt' | 'fromServer', AbsensiNames>

export function absensiUploadItem(
  record: AbsensiModel,
  runTime: Date,
): AbsensiItem & { metodeVerifikasi: string } {
  const method = record.verificationMethod ?? (record.rfidUid === '' ? 'FACE' : 'RFID')
  return {
    localId: record.localId,
    siswaId: record.santriServerId,
    namaSantri: record.namaSantri,
    rfidUid: record.rfidUid,
    kegiatanId: record.kegiatanServerId,
    namaKegiatan: record.namaKegiatan,
    waktuScan: toUtcIsoText(hasResetClock(record, runTime) ? runTime : record.waktuScan),
    status: record.status,
    faceSimilarity: record.faceSimilarity,
    faceSnapshot: record.faceSnapshot,
    metodeVerifikasi: method,
    verificationMethod: method,
  }
}

/** A device whose clock was reset dates its scans many years back. */
export function hasResetClock(record: AbsensiModel, runTime: Date): boolean {
  return toWib(record.waktuScan).year < 2020 && toWib(runTime).year >= 2020
}
