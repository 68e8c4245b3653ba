import { type KegiatanAbsensiModel, LocalDatabaseError, type SantriModel } from '@/core/database'
import type { ScanDecision } from '../rules'

export type ResultTitle = ScanDecision['status'] | 'Gagal Disimpan'

/** The last outcome stays on the desk until the next one. */
export interface LastResult {
  readonly lastScannedSantri: SantriModel | null
  /** None before the first scan. */
  readonly lastResultTitle: ResultTitle | null
  readonly lastResultMessage: string
  readonly lastResultTime: Date | null
  /** Covers the desk for two seconds, for the student who stands there. */
  readonly scanResult: {
    /** Replaces the usual heading of the title. */
    readonly heading?: string
    readonly message: string
    readonly subtitle: string
  } | null
  /** Shown for a face instead of `scanResult`: it leaves the camera's picture free for the next student. */
  readonly showLastResultCard: boolean
}

export const noResult: LastResult = {
  lastScannedSantri: null,
  lastResultTitle: null,
  lastResultMessage: '',
  lastResultTime: null,
  scanResult: null,
  showLastResultCard: false,
}

export interface DecidedScan {
  readonly decision: ScanDecision
  readonly santri: SantriModel | null
  readonly kegiatan: KegiatanAbsensiModel
  readonly now: Date
}

export function cardResult(scan: DecidedScan, uid: string): LastResult {
  const [lastResultMessage, message, subtitle = ''] = cardTexts(scan, uid)
  return {
    ...noResult,
    lastScannedSantri: scan.santri,
    lastResultTitle: scan.decision.status,
    lastResultMessage,
    lastResultTime: scan.now,
    scanResult: { message, subtitle },
  }
}

function cardTexts(
  { decision, santri, kegiatan }: DecidedScan,
  uid: string,
): [last: string, shown: string, sub?: string] {
  const nama = santri?.nama ?? ''
  const { namaKegiatan } = kegiatan
  switch (decision.status) {
    case 'Error':
      return [`Kartu RFID "${uid}" tidak terdaftar.`, 'kartu tidak terdaftar', `UID: ${uid}`]
    case 'Sudah Absen':
      return [
        `${nama} sudah absen untuk ${namaKegiatan}.`,
        `Santri "${nama}" sudah absen untuk ${namaKegiatan} hari ini.`,
      ]
    case 'Belum Dibuka':
      return [
        `Presensi dibuka mulai pukul ${decision.opensAt} WIB`,
        `Presensi untuk ${namaKegiatan} baru dibuka pukul ${decision.opensAt} WIB.`,
      ]
    case 'Waktu Habis':
      return [
        'Jadwal kegiatan dan toleransi telah berakhir',
        `Batas toleransi presensi untuk ${namaKegiatan} telah berakhir.`,
      ]
    case 'Hadir':
      return [`${nama} HADIR`, 'Absensi Berhasil', `Kegiatan: ${namaKegiatan}`]
    case 'Terlambat':
      return [`${nama} TERLAMBAT`, 'Anda Terlambat', `Kegiatan: ${namaKegiatan}`]
  }
}

/** For a card or a face whose record could not be stored. */
export function storeFailure(
  santri: SantriModel | null,
  now: Date,
  reason: unknown,
  retry = 'Tempelkan kartu sekali lagi.',
): LastResult {
  const advice = reason instanceof LocalDatabaseError ? reason.message : retry
  const message = `Absensi belum tersimpan. ${advice}`
  return {
    ...noResult,
    lastScannedSantri: santri,
    lastResultTitle: 'Gagal Disimpan',
    lastResultMessage: message,
    lastResultTime: now,
    scanResult: { message, subtitle: '' },
  }
}

export function unreadableCard(now: Date): LastResult {
  return {
    ...noResult,
    lastResultTitle: 'Error',
    lastResultMessage: 'Kartu terdeteksi tetapi UID tidak dapat dibaca.',
    lastResultTime: now,
  }
}
