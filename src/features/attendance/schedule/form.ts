import type { KegiatanAbsensiModel } from '@/core/database'
import { parseIntTrimmed } from '@/core/numbers'
import { formatClockMinutes, weekDays } from '@/core/time'

/** What the form of an activity holds while somebody fills it in. */
export interface KegiatanForm {
  readonly namaKegiatan: string
  readonly kategori: string
  readonly jamMulai: string
  readonly jamSelesai: string
  readonly batasTerlambat: string
  readonly hariAktif: readonly string[]
  readonly peserta: string
  readonly isShalat: boolean
  readonly bebasHaid: boolean
}

const categories = ['UBUDIYAH', 'TAKLIMIYAH', 'Olahraga', 'Rutinitas', 'Lainnya']

/** Includes the activity's own category, which may be none of the usual ones. */
export function categoryChoices(kegiatan: KegiatanAbsensiModel | null): string[] {
  return [...new Set([...categories, kegiatanFormOf(kegiatan).kategori])]
}

export function kegiatanFormOf(kegiatan: KegiatanAbsensiModel | null): KegiatanForm {
  return {
    namaKegiatan: kegiatan?.namaKegiatan ?? '',
    kategori: kegiatan?.kategori.trim() || 'UBUDIYAH',
    jamMulai: clockText(kegiatan?.jamMulai || '04:30'),
    jamSelesai: clockText(kegiatan?.jamSelesai || '05:30'),
    batasTerlambat: String(kegiatan?.batasTerlambat ?? 15),
    hariAktif: kegiatan?.hariAktif.length ? kegiatan.hariAktif : weekDays,
    peserta: kegiatan && ['PUTRA', 'PUTRI'].includes(kegiatan.peserta) ? kegiatan.peserta : 'SEMUA',
    isShalat: kegiatan?.isShalat ?? false,
    bebasHaid: kegiatan?.bebasHaid ?? false,
  }
}

export interface TimeOfDay {
  readonly hour: number
  readonly minute: number
}

export function parseTimeOfDay(text: string): TimeOfDay {
  const [hour = '', minute = ''] = text.replaceAll('.', ':').split(':')
  const within = (value: number, last: number) => Math.min(last, Math.max(0, value))
  return {
    hour: within(parseIntTrimmed(hour) ?? 6, 23),
    minute: within(parseIntTrimmed(minute) ?? 0, 59),
  }
}

export const formatClockText = ({ hour, minute }: TimeOfDay): string => formatClockMinutes(hour * 60 + minute)

/** Always "HH:mm": the form compares times as texts, and "04.30" sorts before "04:15". */
const clockText = (text: string) => formatClockText(parseTimeOfDay(text))

export interface FormProblems {
  readonly namaKegiatan?: string
  readonly batasTerlambat?: string
  /** A problem that belongs to no single field. */
  readonly whole?: string
}

/** Why the form cannot be saved as it is; none when it can. */
export function checkKegiatanForm(form: KegiatanForm): FormProblems | null {
  const tolerance = parseIntTrimmed(form.batasTerlambat)
  const namaKegiatan = form.namaKegiatan.trim() ? undefined : 'Nama kegiatan wajib diisi'
  const batasTerlambat = tolerance !== null && tolerance >= 0 ? undefined : 'Minimal 0'
  if (namaKegiatan || batasTerlambat) return { namaKegiatan, batasTerlambat }
  if (form.hariAktif.length === 0) return { whole: 'Pilih minimal 1 hari pelaksanaan kegiatan.' }
  // An activity cannot run past midnight.
  if (form.jamSelesai <= form.jamMulai) {
    return { whole: 'Jam selesai harus lebih besar dari jam mulai pada hari yang sama.' }
  }
  return null
}

/** An activity as it is sent to the school. */
export function kegiatanBody(form: KegiatanForm) {
  return {
    namaKegiatan: form.namaKegiatan.trim(),
    kategori: form.kategori,
    jamMulai: form.jamMulai,
    jamSelesai: form.jamSelesai,
    batasTerlambat: parseIntTrimmed(form.batasTerlambat) ?? 15,
    hariAktif: form.hariAktif,
    peserta: form.peserta,
    isShalat: form.isShalat,
    bebasHaid: form.bebasHaid,
  }
}

export const dayPresets = [
  { label: 'Setiap Hari', days: weekDays },
  { label: 'Senin - Jumat', days: weekDays.slice(0, 5) },
  { label: 'Sabtu - Minggu', days: weekDays.slice(5) },
]

/** In the order of the week, however they were tapped. */
export function toggleDay(days: readonly string[], day: string): string[] {
  return weekDays.filter(each => days.includes(each) !== (each === day))
}

export function isSameDays(one: readonly string[], other: readonly string[]): boolean {
  return one.length === other.length && other.every(day => one.includes(day))
}
