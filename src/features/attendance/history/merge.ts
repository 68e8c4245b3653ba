import type { AbsensiModel } from '@/core/database'
import { attendanceDayKey } from '@/core/sync/wire'
import { isFilledValue, type RiwayatEntry, riwayatEntryFromLocal, schoolDay } from './entries'
import { sortRiwayatEntries } from './filter'

/**
 * One list out of both: the school's rows, and of this device's records (the newest first) those that the
 * school does not have. Each student has one row for an activity and a day.
 */
export function mergeRiwayatEntries(
  local: readonly AbsensiModel[],
  nisBySantriId: ReadonlyMap<string, string>,
  server: readonly RiwayatEntry[],
): RiwayatEntry[] {
  const rows = [...server]
  const findTwin = twinsAmong(server)
  const asramaByNis = new Map(
    server.filter(each => each.nis && each.namaAsrama).map(each => [each.nis, each.namaAsrama]),
  )
  const added = new Set<string>()
  for (const record of local) {
    const nis = nisBySantriId.get(record.santriServerId) ?? ''
    const entry = { ...riwayatEntryFromLocal(record), nis, namaAsrama: asramaByNis.get(nis) ?? '' }
    const twin = findTwin(entry)
    if (twin !== undefined) {
      // Only this device has the photo that it took.
      const { faceSnapshot } = record
      if (faceSnapshot?.trim()) rows[twin] = { ...(rows[twin] as RiwayatEntry), faceSnapshot }
      continue
    }
    const { kegiatanServerId, santriServerId, waktuScan } = record
    const key = attendanceDayKey(kegiatanServerId, santriServerId, waktuScan) ?? riwayatMergeKey(entry)
    if (added.has(key)) continue
    added.add(key)
    rows.push(entry)
  }
  return sortRiwayatEntries(rows)
}

type Attendance = Pick<RiwayatEntry, 'namaLengkap' | 'namaKegiatan' | 'time'>

/** Tells attendances apart where nothing better than the name is known. */
export const riwayatMergeKey = ({ namaLengkap, namaKegiatan, time }: Attendance) =>
  [clean(namaLengkap), clean(namaKegiatan), schoolDay(time)].join('|')

const clean = (text: string) => text.trim().toLowerCase()

/**
 * Finds the school's row of the same attendance. Two students may share a name, so their numbers decide; the
 * name does only where one of the rows has no number.
 */
function twinsAmong(server: readonly RiwayatEntry[]): (entry: RiwayatEntry) => number | undefined {
  const known = new Map<string, number>()
  const keysOf = (entry: RiwayatEntry) => {
    const name = riwayatMergeKey(entry)
    const number = riwayatMergeKey({ ...entry, namaLengkap: entry.nis })
    return { id: `id ${entry.id}`, number: `number ${number}`, numbered: `numbered ${name}`, name }
  }
  server.forEach((entry, index) => {
    const { id, number, numbered, name } = keysOf(entry)
    const keys = isFilledValue(entry.nis) ? [number, numbered] : [name]
    for (const key of entry.id ? [id, ...keys] : keys) known.set(key, index)
  })
  return entry => {
    const { id, number, numbered, name } = keysOf(entry)
    const keys = [id, isFilledValue(entry.nis) ? number : numbered, name]
    return keys.map(key => known.get(key)).find(index => index !== undefined)
  }
}
