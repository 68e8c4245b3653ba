import { isActiveOnDay, type KegiatanAbsensiModel } from '@/core/database'
import { type ActivityStatus, activityStatus } from '@/core/kegiatan'
import { indonesianDayName, toWib, weekDays } from '@/core/time'

export const shortDay = (day: string) => (weekDays.includes(day) ? day.slice(0, 3) : day)

export const categoryFilters = [
  { key: 'SEMUA', label: 'Semua' },
  { key: 'HARI_INI', label: 'Hari Ini' },
  { key: 'UBUDIYAH', label: 'Ubudiyah' },
  { key: 'TAKLIMIYAH', label: 'Taklimiyah' },
  { key: 'LAINNYA', label: 'Lainnya' },
] as const

export const dormitoryFilters = [
  { key: 'SEMUA', label: 'Semua Asrama' },
  { key: 'PUTRA', label: 'Putra' },
  { key: 'PUTRI', label: 'Putri' },
] as const

export interface ScheduleFilter {
  readonly categoryFilter: (typeof categoryFilters)[number]['key']
  readonly dormitoryFilter: (typeof dormitoryFilters)[number]['key']
}

export const noFilter: ScheduleFilter = { categoryFilter: 'SEMUA', dormitoryFilter: 'SEMUA' }

export function filterSchedule(
  kegiatan: readonly KegiatanAbsensiModel[],
  filter: ScheduleFilter,
  today: string,
): KegiatanAbsensiModel[] {
  return kegiatan.filter(each => matchesScheduleFilter(each, filter, today))
}

function matchesScheduleFilter(
  kegiatan: KegiatanAbsensiModel,
  { categoryFilter, dormitoryFilter }: ScheduleFilter,
  today: string,
): boolean {
  // What is for everybody belongs to both dormitories.
  if (dormitoryFilter === 'PUTRA' && kegiatan.peserta === 'PUTRI') return false
  if (dormitoryFilter === 'PUTRI' && kegiatan.peserta === 'PUTRA') return false

  const kategori = kegiatan.kategori.toUpperCase()
  const isUbudiyah = kategori.includes('UBUDIYAH') || kegiatan.isShalat
  const isTaklimiyah = kategori.includes('TAKLIM')
  if (categoryFilter === 'HARI_INI') return isActiveOnDay(kegiatan, today)
  if (categoryFilter === 'UBUDIYAH') return isUbudiyah
  if (categoryFilter === 'TAKLIMIYAH') return isTaklimiyah
  return categoryFilter === 'SEMUA' || !(isUbudiyah || isTaklimiyah)
}

export function scheduleStatus(kegiatan: KegiatanAbsensiModel, now: Date): ActivityStatus | 'HARI LAIN' {
  if (!isActiveOnDay(kegiatan, indonesianDayName(now))) return 'HARI LAIN'
  return activityStatus(kegiatan, toWib(now).minuteOfDay)
}

export function activeDaysSummary(days: readonly string[]): string {
  return days.length === 0 || days.length > 6 ? 'Setiap Hari' : days.map(shortDay).join(', ')
}
