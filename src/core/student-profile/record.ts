import { isJsonMap, type JsonMap } from '@/core/json'

/** Texts that the school doesn't know are null. */
export interface SantriProfileRecord {
  readonly nama: string
  readonly nis: string | null
  readonly status: string | null
  readonly foto: string | null
  readonly kamar: string | null
  readonly kelas: string | null
  readonly kelasMadin: string | null
  readonly alamat: string | null
  readonly namaAyah: string | null
  readonly namaIbu: string | null
  readonly wali: readonly ProfilWali[]
  readonly statusSaatIni: StatusSaatIni
  readonly pelanggaran: readonly ProfilPelanggaran[]
  readonly prestasi: readonly ProfilPrestasi[]
}

interface ProfilWali {
  readonly nama: string | null
  readonly telepon: string | null
  readonly hubungan: string | null
}

export interface StatusSaatIni {
  readonly izinKeluarAktif: boolean
  readonly izinKeluarKembaliPada: string | null
  readonly izinPulangAktif: boolean
  readonly izinPulangKembaliPada: string | null
  readonly sakitAktif: boolean
  readonly sakitSampai: string | null
  readonly sedangHaid: boolean
  readonly tugasAktif: boolean
  readonly tugasNama: string | null
}

interface ProfilPelanggaran {
  readonly nama: string | null
  readonly poin: number | null
  readonly tanggal: string | null
  readonly statusSanksi: string | null
}

interface ProfilPrestasi {
  readonly nama: string | null
  readonly tingkat: string | null
  readonly kategoriJuara: string | null
  readonly tanggal: string | null
  readonly penyelenggara: string | null
}

/** Staff decide by what it says, so an answer of another form is refused as a whole. */
export function parseSantriProfileRecord(data: JsonMap): SantriProfileRecord {
  if (typeof data.id !== 'string') throw unexpected('id')
  const status = objectIn(data, 'statusSaatIni')
  if (!status) throw unexpected('statusSaatIni')
  return {
    nama: textIn(data, 'nama') ?? '-',
    nis: textIn(data, 'nis'),
    status: textIn(data, 'status'),
    foto: textIn(data, 'foto'),
    kamar: textIn(data, 'kamar'),
    kelas: textIn(data, 'kelas'),
    kelasMadin: textIn(data, 'kelasMadin'),
    alamat: textIn(data, 'alamat'),
    namaAyah: textIn(data, 'namaAyah'),
    namaIbu: textIn(data, 'namaIbu'),
    wali: listIn(data, 'wali').map(row => ({
      nama: textIn(row, 'nama'),
      telepon: textIn(row, 'telepon'),
      hubungan: textIn(row, 'hubungan'),
    })),
    statusSaatIni: readStatus(status),
    pelanggaran: listIn(data, 'pelanggaran').map(readViolation),
    prestasi: listIn(data, 'prestasi').map(readAchievement),
  }
}

function readViolation(row: JsonMap): ProfilPelanggaran {
  // Nobody sees it here, but it belongs to the form.
  textIn(row, 'sanksi')
  return {
    nama: textIn(row, 'nama'),
    poin: wholeNumberIn(row, 'poin'),
    tanggal: textIn(row, 'tanggal'),
    statusSanksi: textIn(row, 'statusSanksi'),
  }
}

function readAchievement(row: JsonMap): ProfilPrestasi {
  textIn(row, 'jenis')
  return {
    nama: textIn(row, 'nama'),
    tingkat: textIn(row, 'tingkat'),
    kategoriJuara: textIn(row, 'kategoriJuara'),
    tanggal: textIn(row, 'tanggal'),
    penyelenggara: textIn(row, 'penyelenggara'),
  }
}

function readStatus(status: JsonMap): StatusSaatIni {
  const partOf = (key: string) => objectIn(status, key) ?? {}
  const izinKeluar = partOf('izinKeluar')
  const izinPulang = partOf('izinPulang')
  const sakit = partOf('sakit')
  const tugas = partOf('tugas')
  return {
    izinKeluarAktif: izinKeluar.aktif === true,
    izinKeluarKembaliPada: textIn(izinKeluar, 'kembaliPada'),
    izinPulangAktif: izinPulang.aktif === true,
    izinPulangKembaliPada: textIn(izinPulang, 'kembaliPada'),
    sakitAktif: sakit.aktif === true,
    sakitSampai: textIn(sakit, 'sampai'),
    sedangHaid: status.sedangHaid === true,
    tugasAktif: tugas.aktif === true,
    tugasNama: textIn(tugas, 'nama'),
  }
}

const unexpected = (key: string) => new TypeError(`The profile has an unexpected "${key}"`)

/** Reads a field that may be missing, but not be anything else. */
const fieldReader =
  <T>(isRight: (value: unknown) => value is T) =>
  (map: JsonMap, key: string): T | null => {
    const value = map[key] ?? null
    if (value !== null && !isRight(value)) throw unexpected(key)
    return value
  }

const textIn = fieldReader(value => typeof value === 'string')
const wholeNumberIn = fieldReader((value): value is number => Number.isInteger(value))
const objectIn = fieldReader(isJsonMap)
const objectsIn = fieldReader((value): value is JsonMap[] => Array.isArray(value) && value.every(isJsonMap))
const listIn = (map: JsonMap, key: string) => objectsIn(map, key) ?? []
