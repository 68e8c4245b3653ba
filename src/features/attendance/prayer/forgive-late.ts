import {
  filterAbsensiByKegiatan,
  filterAbsensiBySynced,
  filterAbsensiWaktuScanBetween,
  type LocalDatabase,
  withoutFace,
} from '@/core/database'
import { dayWindow } from '@/core/time'
import { isLateForPrayer, type PrayerSession } from '../rules'

interface Prayer {
  readonly kegiatanId: string
  readonly session: PrayerSession
  /** The session says nothing about later scans. */
  readonly until: Date
  /**
   * Given after a start was cancelled. Tells which records the school had before that: it corrects those itself.
   * Records that were sent since may have arrived too late for its correction.
   */
  readonly isKnown: ((id: number) => boolean) | null
}

/**
 * Students who were late only because of a start that no longer counts become "Hadir", also at the school. Gives the
 * number of changed records.
 */
export async function forgiveLate(
  { absensiCollection, santriCollection }: LocalDatabase,
  { kegiatanId, session, until, isKnown }: Prayer,
): Promise<number> {
  const ofPrayer = [
    filterAbsensiByKegiatan(kegiatanId),
    filterAbsensiWaktuScanBetween(dayWindow(until).start, until),
  ]
  const waiting = isKnown ? [] : [filterAbsensiBySynced(false)]
  const records = await absensiCollection.find(...waiting, ...ofPrayer, withoutFace).all()
  const late = records.filter(
    each => each.status === 'Terlambat' && !each.fromServer && !(each.synced && isKnown?.(each.id)),
  )
  const students = await santriCollection.withKeys(late.map(each => each.santriServerId))
  const genders = new Map(students.map(each => [each.serverId, each.jenisKelamin]))
  const forgiven = late.filter(({ santriServerId, waktuScan }) => {
    const gender = genders.get(santriServerId)
    return gender !== undefined && !isLateForPrayer(gender, session, waktuScan)
  })
  const ids = forgiven.map(each => each.id)
  if (ids.length === 0) return 0
  return absensiCollection.write(async () => {
    const current = await absensiCollection.withIds(ids)
    // They get new keys, because an open desk looks only for records with newer keys.
    await absensiCollection.delete(ids)
    await absensiCollection.putAll(
      current.map(({ id: _, ...record }) => ({ ...record, status: 'Hadir', synced: false })),
    )
    return current.length
  })
}
