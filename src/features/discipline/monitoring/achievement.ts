import { type JsonMap, textOr, valueIn } from '@/core/json'
import { readInstant } from '@/core/time'
import { anyHolds } from '@/ui/monitoring'
import { isInPeriod, type MonitoringFilter } from '@/ui/monitoring-filter'

/** A competition won, or an award. What the school left out is an empty text. */
export interface Achievement {
  readonly id: unknown
  readonly name: string
  readonly nis: string
  readonly kamar: string
  readonly kelas: string
  readonly namaPrestasi: string
  readonly penyelenggara: string
  readonly kategoriJuara: string
  readonly tingkat: string
  readonly date: Date | null
  readonly deskripsi: string
  readonly buktiFoto: string
  /** A family's record may only say that there are photos. */
  readonly hasBuktiFoto: boolean
}

export function readAchievement(row: JsonMap): Achievement {
  const text = (...keys: string[]) => textOr(valueIn(row, ...keys), '')
  return {
    id: row.id,
    name: text('siswaName', 'nama_lengkap'),
    nis: text('nis'),
    kamar: text('studentKamar', 'nama_kamar', 'kamar'),
    kelas: text('studentKelas', 'nama_kelas', 'kelas'),
    namaPrestasi: text('namaPrestasi'),
    penyelenggara: text('penyelenggara'),
    kategoriJuara: text('kategoriJuara'),
    tingkat: text('tingkat'),
    date: readInstant(row.tanggalPrestasi),
    deskripsi: text('deskripsi'),
    buktiFoto: String(row.buktiFoto ?? ''),
    hasBuktiFoto: row.hasBuktiFoto === true,
  }
}

/** A row without a room or a class passes these filters, because the school does not always send them. */
export function matchesPrestasiFilter(achievement: Achievement, wanted: MonitoringFilter): boolean {
  const { name, nis, kamar, kelas, namaPrestasi, penyelenggara, kategoriJuara, tingkat, date } = achievement
  return (
    anyHolds(wanted.search, name, nis, namaPrestasi, penyelenggara) &&
    (kamar === '' || anyHolds(wanted.kamar, kamar)) &&
    (kelas === '' || anyHolds(wanted.kelas, kelas)) &&
    anyHolds(wanted.kategori, tingkat) &&
    anyHolds(wanted.status, kategoriJuara) &&
    (date === null || isInPeriod(date, wanted))
  )
}
