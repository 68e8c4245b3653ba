import type { Student } from './students'

export interface Activity {
  id: string
  namaKegiatan: string
  kategori: string
  jamMulai: string
  jamSelesai: string
  batasTerlambat: number
  hariAktif: string[]
  peserta: 'SEMUA' | 'PUTRA' | 'PUTRI'
  isShalat: boolean
  bebasHaid: boolean
}

export const weekDays = ['Senin', 'Selasa', 'Rabu', 'Kamis', 'Jumat', 'Sabtu', 'Minggu']

/**
 * The whole day without a gap: at every moment something runs, something is over and something is still to
 * come, except in the minutes around midnight.
 */
const plan: [name: string, category: string, start: string, end: string, more?: Partial<Activity>][] = [
  ['Absen Kamar Tengah Malam', 'Rutinitas', '00:00', '00:10'],
  ['Istirahat Malam', 'Rutinitas', '00:10', '03:30'],
  ['Shalat Tahajud', 'UBUDIYAH', '03:30', '04:30'],
  ['Shalat Subuh', 'UBUDIYAH', '04:30', '05:30', { isShalat: true }],
  ["Mengaji Al-Qur'an Pagi", 'TAKLIMIYAH', '05:30', '06:30'],
  ['Sarapan dan Piket', 'Rutinitas', '06:30', '07:00'],
  ['Sekolah Formal', 'Lainnya', '07:00', '12:00', { hariAktif: weekDays.slice(0, 6) }],
  ["Ro'an (Kerja Bakti)", 'Rutinitas', '07:00', '12:00', { hariAktif: ['Minggu'] }],
  ['Shalat Dzuhur', 'UBUDIYAH', '12:00', '13:00', { isShalat: true }],
  ['Madrasah Diniyah', 'TAKLIMIYAH', '13:00', '15:00'],
  ['Shalat Ashar', 'UBUDIYAH', '15:00', '16:00', { isShalat: true }],
  ['Olahraga Sore', 'Olahraga', '16:00', '17:30'],
  ['Pencak Silat Putra', 'Olahraga', '16:00', '17:30', { peserta: 'PUTRA', hariAktif: ['Selasa', 'Kamis'] }],
  ['Keterampilan Putri', 'Lainnya', '16:00', '17:30', { peserta: 'PUTRI', hariAktif: ['Selasa', 'Kamis'] }],
  ['Shalat Maghrib', 'UBUDIYAH', '17:30', '18:30', { isShalat: true }],
  ['Mengaji Kitab', 'TAKLIMIYAH', '18:30', '19:15'],
  ['Shalat Isya', 'UBUDIYAH', '19:15', '20:00', { isShalat: true }],
  ['Belajar Malam', 'Lainnya', '20:00', '22:00'],
  ['Absen Kamar', 'Rutinitas', '22:00', '23:50'],
  ['Pemeriksaan Malam', 'Rutinitas', '23:50', '23:59'],
]

export const createActivities = (): Activity[] =>
  plan.map(([namaKegiatan, kategori, jamMulai, jamSelesai, more], index) => ({
    id: `kegiatan-${index + 1}`,
    namaKegiatan,
    kategori,
    jamMulai,
    jamSelesai,
    batasTerlambat: 15,
    hariAktif: weekDays,
    peserta: 'SEMUA',
    isShalat: false,
    bebasHaid: more?.isShalat ?? false,
    ...more,
  }))

export const groupOf = (student: Student) => (student.gender === 'Laki-laki' ? 'PUTRA' : 'PUTRI')
