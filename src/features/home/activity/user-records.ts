import {
  filterAttendanceByUserId,
  filterBukuTamuByUserId,
  filterIzinKeluarByUserId,
  filterPatrolByUserId,
  filterPelanggaranByUserId,
  type LocalDatabase,
  sortAttendanceByCreatedAtDesc,
  sortBukuTamuByEntryTimeDesc,
  sortIzinKeluarByExitTimeDesc,
  sortPatrolByScanTimeDesc,
  sortPelanggaranByTimestampDesc,
} from '@/core/database'

// What one person has entered on this device, newest first. An empty `userId` means everybody.

export const getUserAttendances = ({ attendanceCollection }: LocalDatabase, userId: string) =>
  attendanceCollection
    .find(...(userId ? [filterAttendanceByUserId(userId)] : []), sortAttendanceByCreatedAtDesc)
    .all()

export const getUserPatrols = ({ patrolCollection }: LocalDatabase, userId: string) =>
  patrolCollection.find(...(userId ? [filterPatrolByUserId(userId)] : []), sortPatrolByScanTimeDesc).all()

export const getUserViolations = ({ pelanggaranCollection }: LocalDatabase, userId: string) =>
  pelanggaranCollection
    .find(...(userId ? [filterPelanggaranByUserId(userId)] : []), sortPelanggaranByTimestampDesc)
    .all()

export const getUserExitPermits = ({ izinKeluarCollection }: LocalDatabase, userId: string) =>
  izinKeluarCollection
    .find(...(userId ? [filterIzinKeluarByUserId(userId)] : []), sortIzinKeluarByExitTimeDesc)
    .all()

export const getUserGuestEntries = ({ bukuTamuCollection }: LocalDatabase, userId: string) =>
  bukuTamuCollection
    .find(...(userId ? [filterBukuTamuByUserId(userId)] : []), sortBukuTamuByEntryTimeDesc)
    .all()
