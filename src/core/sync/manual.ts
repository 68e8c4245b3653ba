import { ApiException } from '@/core/api/contract'
import { LocalDatabaseError } from '@/core/database'
import type { SyncService } from './service'

const moduleDisplayNames: Readonly<Record<string, string>> = {
  schedules: 'Jadwal',
  recentAttendances: 'Absensi Satpam',
  recentPatrols: 'Patroli',
  shifts: 'Shift',
  posts: 'Pos',
  postSchedules: 'Slot Pos',
  specialTasks: 'Tugas Khusus',
  violationRules: 'Aturan Pelanggaran',
  notifications: 'Notifikasi',
  prestasi: 'Prestasi',
  riwayatJabatan: 'Jabatan',
  absensiHistory: 'Riwayat Absensi',
  beasiswa: 'Beasiswa',
  exitPermits: 'Izin Keluar',
  guests: 'Buku Tamu',
  screenTimeSettings: 'Screen Time',
  mobileMenuConfig: 'Menu',
  kegiatan: 'Kegiatan',
}

/** What a person reads after a sync that did not receive every module; null when it did. */
export function pendingModulesText(pendingModules: readonly string[]): string | null {
  if (pendingModules.length === 0) return null
  const names = new Set(pendingModules.map(key => moduleDisplayNames[key] ?? key))
  return `Data utama aktif · Modul tertunda: ${[...names].join(', ')}`
}

export const syncIncompleteText = 'Sinkronisasi tertunda atau koneksi terputus. Silakan coba lagi.'

/** The connection is fine: something was recorded meanwhile, or the school has refused a record. */
export const stillWaitingText = 'Sinkronisasi selesai, tetapi masih ada data yang belum diterima server.'

/** Synchronises for a person who waits. "skipped" means that there was no way to the school. */
export async function syncForPerson(
  sync: Pick<SyncService, 'state' | 'syncNow'>,
): Promise<'done' | 'stillWaiting' | 'skipped'> {
  const { lastFullSyncAt } = sync.state
  if (await sync.syncNow()) return 'done'
  return sync.state.lastFullSyncAt === lastFullSyncAt ? 'skipped' : 'stillWaiting'
}

/**
 * Why a sync that a person started has failed. `otherwise` is shown when neither the school nor the device says why.
 */
export function syncErrorText(
  error: unknown,
  otherwise:
    | 'Koneksi gagal atau server tidak merespon.'
    | 'Koneksi gagal atau Server mati.' = 'Koneksi gagal atau server tidak merespon.',
): string {
  if (error instanceof LocalDatabaseError) return error.message
  if (!(error instanceof ApiException)) return otherwise
  const isUnreachable = error.statusCode === null || /connection|socket|host|timeout/i.test(error.message)
  return isUnreachable
    ? 'Tidak dapat terhubung ke server. Pastikan perangkat terhubung ke internet.'
    : error.message
}
