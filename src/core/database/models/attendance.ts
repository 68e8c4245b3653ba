import { weekDays } from '@/core/time'
import { date, flag, integer, model, orNull, type RecordOf, real, text, texts } from './model'

/** An activity at which students' attendance is taken. */
export const KegiatanAbsensiModel = model('KegiatanAbsensiModel', {
  fields: {
    serverId: text,
    namaKegiatan: text,
    kategori: text,
    /** "HH:mm", as `jamSelesai`. */
    jamMulai: text,
    jamSelesai: text,
    /** Minutes. */
    batasTerlambat: integer,
    /** Indonesian day names; an empty list means every day. */
    hariAktif: texts,
    /** "SEMUA", "PUTRA" or "PUTRI". */
    peserta: text,
    isShalat: flag,
    /** Students who are menstruating are excused. */
    bebasHaid: flag,
    updatedAt: date,
  },
  key: 'serverId',
  initial: () => ({
    hariAktif: [...weekDays],
    peserta: 'SEMUA',
    isShalat: false,
    bebasHaid: false,
  }),
})
export type KegiatanAbsensiModel = RecordOf<typeof KegiatanAbsensiModel>

/** A student's attendance at an activity, taken by card or by face. */
export const AbsensiModel = model('AbsensiModel', {
  fields: {
    localId: text,
    santriServerId: text,
    namaSantri: text,
    namaKamar: text,
    kegiatanServerId: text,
    namaKegiatan: text,
    rfidUid: text,
    waktuScan: date,
    /** "Hadir" or "Terlambat" when it was taken on a device. */
    status: text,
    /** "FACE", or null for a card. */
    verificationMethod: orNull(text),
    faceSimilarity: orNull(real),
    /** A data URL. */
    faceSnapshot: orNull(text),
    createdAt: date,
    synced: flag,
    /** A download brought the record, so this device never sends it. */
    fromServer: flag,
  },
  key: 'localId',
  indexes: ['santriServerId', 'waktuScan'],
  longText: 'faceSnapshot',
  sentFlag: 'synced',
  initial: () => ({ fromServer: false }),
})
export type AbsensiModel = RecordOf<typeof AbsensiModel>
