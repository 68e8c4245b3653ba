import type { IzinKeluarModel, SantriModel } from '@/core/database'
import { MINUTE, toWib, WibTime, wibToUtc } from '@/core/time'

/** The last minute of the school's day in which the moment lies. */
function lastMinuteOf(moment: Date, second = 0): Date {
  const { year, month, day } = toWib(moment)
  return wibToUtc(new WibTime(year, month, day, 23, 59, second))
}

const earlier = (one: Date, other: Date) => (one < other ? one : other)
const plusMinutes = (moment: Date, minutes: number) => new Date(moment.getTime() + minutes * MINUTE)

/** When a student who goes out now has to be back: the same day at the latest. */
export function estimateReturnTime(now: Date, minutes: number): Date {
  const last = lastMinuteOf(now)
  return earlier(plusMinutes(now, minutes), now < last ? last : lastMinuteOf(now, 59))
}

/** An extension never reaches into another day, and never shortens the time. */
export function extendedReturnTime(agreed: Date, minutes: number): Date {
  const last = lastMinuteOf(agreed)
  return earlier(plusMinutes(agreed, minutes), agreed < last ? last : agreed)
}

export const isOut = ({ status }: Pick<IzinKeluarModel, 'status'>) => status === 'keluar'

export const isLate = (permit: Pick<IzinKeluarModel, 'status' | 'estimatedReturnTime'>, now: Date) =>
  isOut(permit) && now > permit.estimatedReturnTime

const plain = (text: string) => text.trim().toLowerCase()

/** The school's permits may lack the student's identifier: then the name decides. */
export function hasActiveIzinKeluar(
  active: readonly Pick<IzinKeluarModel, 'status' | 'studentId' | 'studentName'>[],
  student: Pick<SantriModel, 'serverId' | 'nama'> | null,
): boolean {
  if (!student) return false
  return active.some(permit => {
    if (permit.status.toLowerCase() !== 'keluar') return false
    const id = permit.studentId.trim()
    return id ? id === student.serverId.trim() : plain(permit.studentName) === plain(student.nama)
  })
}

export type GateFilter = 'ALL' | 'AKTIF' | 'SELESAI'

export function visibleIzinKeluar<T extends IzinKeluarModel>(
  { active, returned }: { readonly active: readonly T[]; readonly returned: readonly T[] },
  filter: GateFilter,
  search: string,
): T[] {
  const wanted = plain(search)
  return [...(filter === 'SELESAI' ? [] : active), ...(filter === 'AKTIF' ? [] : returned)].filter(
    ({ studentName, studentKamar, reason }) =>
      [studentName, studentKamar, reason].some(text => text.toLowerCase().includes(wanted)),
  )
}

/** "30 Menit", "2 Jam", "1 Jam 30 Menit". */
export function durationText(minutes: number): string {
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60]
  return [hours > 0 && `${hours} Jam`, rest > 0 && `${rest} Menit`].filter(Boolean).join(' ')
}
