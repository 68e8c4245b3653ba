/*
 * Reads six collections of the local database for one student and puts the reading behind a
 * provider. The provider hands WatchedRecords a loading function instead of a finished result, so
 * the reading can be repeated. The exported types are derived from the functions and follow them
 * when a collection is added.
 */
import {
  filterAbsensiBySantri,
  filterBeasiswaBySantri,
  filterIzinKeluarByStudentId,
  filterPelanggaranByStudentId,
  filterPrestasiBySantri,
  filterRiwayatJabatanBySantri,
  type LocalDatabase,
  localDatabaseProvider,
  sortAbsensiByWaktuScanDesc,
  sortBeasiswaByCreatedAtDesc,
  sortIzinKeluarByExitTimeDesc,
  sortPelanggaranByTimestampDesc,
  sortPrestasiByTanggalDesc,
  sortRiwayatJabatanByPeriodeDesc,
  WatchedRecords,
  withoutFace,
} from '@/core/database'
import { notifierProvider } from '@/core/state'

const loadStudentScholarships = (db: LocalDatabase, serverId: string) =>
  db.penerimaBeasiswaCollection.find(filterBeasiswaBySantri(serverId), sortBeasiswaByCreatedAtDesc).all()

/** What this device knows of one student. */
async function loadStudentHistory(db: LocalDatabase, serverId: string) {
  // The reads run side by side, and their results are matched by position, so the names must stand
  // in the same order as the calls. If one read fails, the whole history fails.
  const [absensi, izin, pelanggaran, prestasi, riwayatJabatan, beasiswa] = await Promise.all([
    db.absensiCollection.find(filterAbsensiBySantri(serverId), sortAbsensiByWaktuScanDesc, withoutFace).all(),
    db.izinKeluarCollection.find(filterIzinKeluarByStudentId(serverId), sortIzinKeluarByExitTimeDesc).all(),
    db.pelanggaranCollection
      .find(filterPelanggaranByStudentId(serverId), sortPelanggaranByTimestampDesc)
      .all(),
    db.prestasiCollection.find(filterPrestasiBySantri(serverId), sortPrestasiByTanggalDesc).all(),
    db.riwayatJabatanCollection
      .find(filterRiwayatJabatanBySantri(serverId), sortRiwayatJabatanByPeriodeDesc)
      .all(),
    loadStudentScholarships(db, serverId),
  ])
  return { absensi, izin, pelanggaran, prestasi, riwayatJabatan, beasiswa }
}

export type StudentHistory = Awaited<ReturnType<typeof loadStudentHistory>>

export const studentHistory = (serverId: string) =>
  notifierProvider((watch, container) => {
    // Taken outside the loading function, so repeated loads use the same database.
    const db = watch(localDatabaseProvider)
    return new WatchedRecords(container, () => loadStudentHistory(db, serverId))
  })

export type StudentHistoryProvider = ReturnType<typeof studentHistory>
