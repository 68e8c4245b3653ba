import type { LocalDatabase } from './local-database'

/** What people record at their desks, and the school receives. Screen time is kept apart: it belongs to a device. */
export const deskCollections = (database: LocalDatabase) =>
  [
    database.absensiCollection,
    database.patrolCollection,
    database.attendanceCollection,
    database.pelanggaranCollection,
    database.bukuTamuCollection,
    database.izinKeluarCollection,
    database.activityLogCollection,
  ] as const
