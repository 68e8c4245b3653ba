import { date, flag, model, orNull, type RecordOf, text } from './model'

/** A student's permit to leave the school for some hours. */
export const IzinKeluarModel = model('IzinKeluarModel', {
  fields: {
    localId: text,
    userId: text,
    studentId: text,
    studentName: text,
    studentKamar: text,
    reason: text,
    exitTime: date,
    estimatedReturnTime: date,
    actualReturnTime: orNull(date),
    /** "keluar" while the student is out, then "kembali". */
    status: text,
    createdAt: date,
    synced: flag,
  },
  key: 'localId',
  sentFlag: 'synced',
})
export type IzinKeluarModel = RecordOf<typeof IzinKeluarModel>

/** A visit in the guest book. */
export const BukuTamuModel = model('BukuTamuModel', {
  fields: {
    localId: text,
    userId: text,
    guestName: text,
    purpose: text,
    studentName: orNull(text),
    entryTime: date,
    /** Null while the guest is inside. */
    exitTime: orNull(date),
    createdAt: date,
    synced: flag,
  },
  key: 'localId',
  sentFlag: 'synced',
})
export type BukuTamuModel = RecordOf<typeof BukuTamuModel>
