import { date, integer, model, orNull, type RecordOf, real, text } from './model'

// The guards' duty plan as the school last sent it. Clock times are "HH:mm", days "yyyy-MM-dd".

export const ShiftModel = model('ShiftModel', {
  fields: { serverId: text, name: text, startTime: text, endTime: text },
  key: 'serverId',
})
export type ShiftModel = RecordOf<typeof ShiftModel>

/** One guard's duty in one shift on one day. */
export const ScheduleModel = model('ScheduleModel', {
  fields: {
    serverId: text,
    userId: text,
    date: text,
    shiftId: text,
    shiftName: text,
    startTime: text,
    /** Earlier than `startTime` when the duty ends on the next day. */
    endTime: text,
    /** The guard's place in the shift; patrol slots with the same number belong to this duty. */
    guardIndex: integer,
    /** "NORMAL", "REPLACEMENT" or "SWAP". */
    assignmentType: text,
    replacedUserId: orNull(text),
    /** "libur" for a day off. */
    status: text,
  },
  key: 'serverId',
})
export type ScheduleModel = RecordOf<typeof ScheduleModel>

/** A patrol checkpoint. */
export const PostModel = model('PostModel', {
  fields: {
    serverId: text,
    postName: text,
    /** Upper case. */
    qrCodeString: text,
    lat: real,
    lng: real,
    /** Metres; 0 or less sets no limit. */
    radiusLimit: integer,
    orderIndex: integer,
  },
  key: 'serverId',
  unique: ['qrCodeString'],
})
export type PostModel = RecordOf<typeof PostModel>

/** When a checkpoint is patrolled in a shift, and by whom. */
export const PostScheduleModel = model('PostScheduleModel', {
  fields: {
    serverId: text,
    postId: text,
    shiftId: text,
    guardIndex: integer,
    /** When set, the slot is this guard's alone. */
    assignedUserId: orNull(text),
    timeStart: text,
    timeEnd: text,
    /** Day numbers joined by commas, 0 for Sunday. */
    activeDays: text,
    keterangan: orNull(text),
  },
  key: 'serverId',
})
export type PostScheduleModel = RecordOf<typeof PostScheduleModel>

/** An event that guards watch over. It is paid apart from their shifts. */
export const SpecialTaskModel = model('SpecialTaskModel', {
  fields: {
    serverId: text,
    eventName: text,
    description: orNull(text),
    date: text,
    startTime: text,
    endTime: text,
    /** Whole rupiah. */
    honor: integer,
    /** Upper case. */
    qrCodeString: text,
    lat: real,
    lng: real,
    /** Metres; 0 or less sets no limit. */
    radiusLimit: integer,
    createdAt: date,
  },
  key: 'serverId',
  unique: ['qrCodeString'],
})
export type SpecialTaskModel = RecordOf<typeof SpecialTaskModel>
