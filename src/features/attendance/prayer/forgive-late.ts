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
  /** The session says nothing of who came later. */
  readonly until: Date
  /**
   * After a start was taken back: which records the school had while it still counted, and has forgiven itself. What
   * was sent since may have come too late for that.
   */
  readonly isKnown: ((id: number) => boolean) | null
}

/**
 * Whoever was late only for a start that no longer counts came in time, and the school is told so. Gives the number of
 * changed records.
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
    // A new key, by which an open desk finds them among the latest.
    await absensiCollection.delete(ids)
    await absensiCollection.putAll(
      current.map(({ id: _, ...record }) => ({ ...record, status: 'Hadir', synced: false })),
    )
    return current.length
  })
}
