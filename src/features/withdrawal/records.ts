import { isJsonMap, type JsonMap } from '@/core/json'
import { parseAmount } from '@/core/numbers'

/** Who lives at the school and may be withdrawn. */
export interface BoyongCandidate {
  readonly id: string
  readonly nama: string
  readonly nis: string
  readonly kamar: string | null
}

export interface BoyongSubmission {
  readonly id: string
  readonly siswaId: string
  readonly nama: string
  readonly nis: string
  readonly status: string
  readonly tanggalPengajuan: string
}

export interface BoyongLetterEntry {
  readonly id: string | null
  readonly siswaId: string
  readonly nama: string
  readonly nis: string
  readonly status: string
  readonly tanggal: string | null
}

export interface BoyongHistoryPage {
  readonly hasMore: boolean
  readonly entries: readonly BoyongLetterEntry[]
}

export interface BoyongGuardian {
  readonly hubungan: string | null
  readonly nama: string | null
  readonly telepon: string | null
}

export interface BoyongSantriDetail {
  readonly nama: string
  readonly nis: string
  readonly status: string
  readonly kamar: string | null
  readonly kelas: string | null
  readonly alamat: string | null
  readonly foto: string | null
  readonly namaAyah: string | null
  readonly namaIbu: string | null
  readonly wali: readonly BoyongGuardian[]
  readonly tagihan: readonly { readonly nama: string; readonly sisa: number }[]
  /** Null when the school has not named it: nobody knows then that nothing is owed. */
  readonly totalTagihan: number | null
  /** Where the student is still enrolled. */
  readonly lembaga: readonly string[]
}

const textOf = (map: JsonMap, key: string, fallback = '-') => String(map[key] ?? fallback)

function optionalText(map: JsonMap, key: string): string | null {
  const text = String(map[key] ?? '')
  return text.trim() ? text : null
}

/** Anything but a list has no rows; a row that is no object makes the answer unreadable. */
export function jsonMapList(value: unknown): JsonMap[] {
  if (!Array.isArray(value)) return []
  return value.map(row => {
    if (!isJsonMap(row)) throw new TypeError('A row is no object')
    return row
  })
}

export function readCandidate(row: JsonMap): BoyongCandidate {
  return {
    id: textOf(row, 'id', ''),
    nama: textOf(row, 'nama'),
    nis: textOf(row, 'nis'),
    kamar: optionalText(row, 'kamar'),
  }
}

export function readSubmission(row: JsonMap): BoyongSubmission {
  return {
    id: textOf(row, 'id', ''),
    siswaId: textOf(row, 'siswaId', ''),
    nama: textOf(row, 'nama'),
    nis: textOf(row, 'nis'),
    status: textOf(row, 'status', ''),
    tanggalPengajuan: textOf(row, 'tanggalPengajuan'),
  }
}

export function readLetterEntry(row: JsonMap): BoyongLetterEntry {
  return {
    id: optionalText(row, 'id'),
    siswaId: textOf(row, 'siswaId', ''),
    nama: textOf(row, 'nama'),
    nis: textOf(row, 'nis'),
    status: textOf(row, 'status', ''),
    tanggal: optionalText(row, 'tanggal'),
  }
}

export function readDetail(reply: unknown): BoyongSantriDetail {
  if (!isJsonMap(reply)) throw new TypeError('The detail is no object')
  const { totalTagihan } = reply
  return {
    nama: textOf(reply, 'nama'),
    nis: textOf(reply, 'nis'),
    status: textOf(reply, 'status'),
    kamar: optionalText(reply, 'kamar'),
    kelas: optionalText(reply, 'kelas'),
    alamat: optionalText(reply, 'alamat'),
    foto: optionalText(reply, 'foto'),
    namaAyah: optionalText(reply, 'namaAyah'),
    namaIbu: optionalText(reply, 'namaIbu'),
    wali: jsonMapList(reply.wali).map(row => ({
      hubungan: optionalText(row, 'hubungan'),
      nama: optionalText(row, 'nama'),
      telepon: optionalText(row, 'telepon'),
    })),
    tagihan: jsonMapList(reply.tagihan).map(row => ({
      nama: textOf(row, 'nama'),
      sisa: parseAmount(row.sisa),
    })),
    totalTagihan: (totalTagihan ?? null) === null ? null : parseAmount(totalTagihan),
    lembaga: Array.isArray(reply.lembaga) ? reply.lembaga.map(String) : [],
  }
}
