import type { AbsensiModel } from '@/core/database'
import { type JsonMap, strictNumber, strictText } from '@/core/json'
import { textOf } from '@/core/sync/wire'
import { DAY, readInstant, toWib } from '@/core/time'

/** One row of the history, taken on this device or told by the school. */
export interface RiwayatEntry {
  /** The school's record id, or the device's own. */
  readonly id: string
  readonly time: Date
  readonly namaLengkap: string
  readonly nis: string
  readonly namaAsrama: string
  readonly namaKamar: string
  readonly namaKegiatan: string
  readonly kategori: string
  readonly status: string
  readonly synced: boolean
  readonly source: 'server' | 'local'
  /** A fraction of 1, or a percentage. */
  readonly faceSimilarity: number | null
  readonly verificationMethod: string
  /** The photo that this device took, in base64 or as a data URL. */
  readonly faceSnapshot: string | null
  /** Where the school keeps the photo: an address, a path, or the photo itself as a data URL. */
  readonly faceSnapshotUrl: string | null
}

/** The school writes "-" where it knows nothing. */
export const isFilledValue = (text: string) => text !== '' && text !== '-'

export const filledOrEmpty = (value: unknown) => {
  const text = textOf(value)
  return isFilledValue(text) ? text : ''
}

/** The school's day as a number, which is quick to compare for a month of records. */
export const schoolDay = (time: Date) => Math.floor(toWib(time).valueOf() / DAY)

/** Throws when a field has the wrong type, so that an unreadable answer is not shown in parts. */
export function parseRiwayatEntry(json: JsonMap): RiwayatEntry {
  const faceSimilarity = strictNumber(json, 'faceSimilarity')
  return {
    id: strictText(json, 'id') ?? '',
    time: parseRiwayatDateTime(json.tanggal, json.waktuScan),
    namaLengkap: strictText(json, 'namaLengkap') ?? '-',
    nis: textOf(json.nis),
    namaAsrama: filledOrEmpty(json.namaAsrama),
    namaKamar: strictText(json, 'namaKamar') ?? '-',
    namaKegiatan: strictText(json, 'namaKegiatan') ?? '-',
    kategori: strictText(json, 'kategori') ?? '',
    status: strictText(json, 'status') ?? '-',
    synced: true,
    source: 'server',
    faceSimilarity,
    verificationMethod:
      strictText(json, 'metodeVerifikasi', 'verificationMethod') ??
      (faceSimilarity === null ? 'RFID' : 'FACE'),
    faceSnapshot: null,
    faceSnapshotUrl: strictText(json, 'faceSnapshotUrl'),
  }
}

/** A day without a readable time is its midnight, which the list shows as "-". */
export function parseRiwayatDateTime(tanggal: unknown, waktuScan: unknown): Date {
  const [day, time] = [textOf(tanggal), textOf(waktuScan)]
  const moment = time && readInstant(`${day}T${time}`)
  return moment || readInstant(`${day}T00:00:00`) || new Date()
}

/** The student's number and dormitory are not in the record; the merge adds them. */
export function riwayatEntryFromLocal(record: AbsensiModel): RiwayatEntry {
  return {
    id: record.localId,
    time: record.waktuScan,
    namaLengkap: record.namaSantri,
    nis: '',
    namaAsrama: '',
    namaKamar: record.namaKamar,
    namaKegiatan: record.namaKegiatan,
    kategori: '',
    status: record.status,
    synced: record.synced,
    source: 'local',
    faceSimilarity: record.faceSimilarity,
    verificationMethod: record.verificationMethod ?? (record.rfidUid ? 'RFID' : 'FACE'),
    faceSnapshot: record.faceSnapshot,
    faceSnapshotUrl: null,
  }
}
