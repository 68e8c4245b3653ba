import { date, flag, integer, model, orNull, type RecordOf, real, text } from './model'

/** A guard's check-in and check-out of one duty shift. */
export const AttendanceModel = model('AttendanceModel', {
  fields: {
    localId: text,
    userId: text,
    /** The duty (`ScheduleModel`). */
    scheduleId: orNull(text),
    checkInTime: orNull(date),
    /** Null while the guard is on duty. */
    checkOutTime: orNull(date),
    /** "hadir" or "terlambat". */
    status: text,
    gpsLat: orNull(real),
    gpsLng: orNull(real),
    radiusValid: flag,
    createdAt: date,
    synced: flag,
  },
  key: 'localId',
  indexes: ['createdAt'],
  sentFlag: 'synced',
})
export type AttendanceModel = RecordOf<typeof AttendanceModel>

/** A guard's scan of a patrol checkpoint. */
export const PatrolModel = model('PatrolModel', {
  fields: {
    localId: text,
    userId: text,
    /** The duty (`ScheduleModel`). */
    scheduleId: orNull(text),
    /** The checkpoint (`PostModel`). */
    postId: text,
    postName: text,
    /** The checkpoint's slot in the shift (`PostScheduleModel`). */
    postScheduleId: orNull(text),
    scanTime: date,
    gpsLat: orNull(real),
    gpsLng: orNull(real),
    radiusValid: flag,
    isSopChecked: flag,
    notes: orNull(text),
    createdAt: date,
    synced: flag,
  },
  key: 'localId',
  indexes: ['scanTime', 'scheduleId', 'postScheduleId'],
  sentFlag: 'synced',
})
export type PatrolModel = RecordOf<typeof PatrolModel>

/** One entry in the timeline of a guard's duty. */
export const ActivityLogModel = model('ActivityLogModel', {
  fields: {
    localId: text,
    userId: text,
    /** SHIFT_IN, SHIFT_IN_LATE, SHIFT_OUT, SHIFT_OUT_EARLY, PATROL, SPECIAL_TASK_IN or SPECIAL_TASK_OUT. */
    activityType: text,
    timestamp: date,
    scheduleId: orNull(text),
    postId: orNull(text),
    specialTaskId: orNull(text),
    deviceId: orNull(text),
    distanceMeters: orNull(real),
    gpsLat: orNull(real),
    gpsLng: orNull(real),
    radiusValid: flag,
    notes: orNull(text),
    createdAt: date,
    synced: flag,
  },
  key: 'localId',
  indexes: ['timestamp'],
  sentFlag: 'synced',
})
export type ActivityLogModel = RecordOf<typeof ActivityLogModel>

/** How long a guard used the device's screen during one shift. */
export const ScreenTimeLogModel = model('ScreenTimeLogModel', {
  fields: {
    localId: orNull(text),
    userId: orNull(text),
    scheduleId: orNull(text),
    /** The shift's day, "yyyy-MM-dd". */
    date: orNull(text),
    shiftInTime: orNull(date),
    /** Null while the shift lasts. */
    shiftOutTime: orNull(date),
    activeSeconds: integer,
    limitSeconds: integer,
    isExceeded: flag,
    warningCount: integer,
    createdAt: orNull(date),
    updatedAt: orNull(date),
    isSynced: flag,
  },
  key: 'localId',
  replaces: true,
  sentFlag: 'isSynced',
  initial: () => ({
    activeSeconds: 0,
    limitSeconds: 5400,
    isExceeded: false,
    warningCount: 0,
    isSynced: false,
  }),
})
export type ScreenTimeLogModel = RecordOf<typeof ScreenTimeLogModel>
