import { date, flag, integer, model, orNull, type RecordOf, text } from './model'

/** A student, with the face enrolment that this device knows. */
export const SantriModel = model('SantriModel', {
  fields: {
    serverId: text,
    noInduk: text,
    nama: text,
    kelas: text,
    kelasMadin: orNull(text),
    kamar: text,
    /** "aktif" for current students. */
    status: text,
    jenisKelamin: orNull(text),
    namaOrangTua: orNull(text),
    alamat: orNull(text),
    fotoUrl: orNull(text),
    /** The card number in normalised form. */
    rfidUid: orNull(text),
    /** A JSON array of numbers. */
    faceEmbedding: orNull(text),
    faceModelVersion: orNull(text),
    faceEnrolledAt: orNull(date),
    faceSampleCount: integer,
    faceEmbeddingSynced: flag,
  },
  key: 'serverId',
  unique: ['noInduk'],
  indexes: ['rfidUid'],
  longText: 'faceEmbedding',
  sentFlag: 'faceEmbeddingSynced',
  initial: () => ({ faceEmbeddingSynced: true, faceSampleCount: 0 }),
})
export type SantriModel = RecordOf<typeof SantriModel>

/** Those who have left stay on the devices, because histories name them. */
export const isAtSchool = ({ status }: Pick<SantriModel, 'status'>) =>
  ['aktif', 'active'].includes(status.trim().toLowerCase())

/** An achievement of a student. */
export const PrestasiModel = model('PrestasiModel', {
  fields: {
    serverId: text,
    santriServerId: text,
    jenisPrestasi: text,
    namaPrestasi: text,
    tingkat: text,
    penyelenggara: text,
    tanggalPrestasi: text,
    tahunAjaran: text,
    kategoriJuara: text,
    deskripsi: orNull(text),
    buktiFoto: orNull(text),
    createdAt: date,
  },
  key: 'serverId',
  indexes: ['santriServerId'],
})
export type PrestasiModel = RecordOf<typeof PrestasiModel>

/** An office that a student held. */
export const RiwayatJabatanModel = model('RiwayatJabatanModel', {
  fields: {
    serverId: text,
    santriServerId: text,
    jabatan: text,
    periode: text,
    tanggalMulai: orNull(text),
    tanggalSelesai: orNull(text),
    keterangan: orNull(text),
  },
  key: 'serverId',
  indexes: ['santriServerId'],
})
export type RiwayatJabatanModel = RecordOf<typeof RiwayatJabatanModel>

/** A scholarship that a student receives. */
export const PenerimaBeasiswaModel = model('PenerimaBeasiswaModel', {
  fields: {
    serverId: text,
    santriServerId: text,
    beasiswaId: text,
    namaBeasiswa: text,
    penyelenggara: text,
    /** Whole rupiah, or a percentage of the school fee when `tipePotongan` is "persen". */
    nominalPotongan: integer,
    tipePotongan: text,
    tahunAjaran: text,
    semester: text,
    tanggalMulai: orNull(text),
    tanggalSelesai: orNull(text),
    status: text,
    keterangan: orNull(text),
    createdAt: date,
  },
  key: 'serverId',
  indexes: ['santriServerId'],
})
export type PenerimaBeasiswaModel = RecordOf<typeof PenerimaBeasiswaModel>
