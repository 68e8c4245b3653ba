import type { SantriModel } from '@/core/database'
import { isJsonMap, type JsonMap } from '@/core/json'

/** A prayer as the school's server keeps it: boys ("PUTRA") and girls ("PUTRI") begin at times of their own. */
export interface PrayerSession {
  /** Nobody can start or cancel the prayer any more. Its start times still decide who is late. */
  readonly sessionClosed: boolean
  /** "05:12:30" for a group that has begun. */
  readonly startTimeByGroup: ReadonlyMap<string, string | null>
}

/** Throws when the groups cannot be read: a half-read session would count late students as present. */
export function parsePrayerSession(answer: JsonMap): PrayerSession {
  const groups = answer.golongan ?? []
  if (!Array.isArray(groups) || !groups.every(isJsonMap)) throw new TypeError('Unreadable prayer session')
  return {
    sessionClosed: answer.sesiDitutup === true,
    startTimeByGroup: new Map(
      groups.map(({ gender, waktu }) => [String(gender ?? ''), waktu == null ? null : String(waktu)]),
    ),
  }
}

/** The session to hold after an answer of the server, which replaces the old one whole or not at all. */
export function applyPrayerSessionAnswer(held: PrayerSession | null, answer: unknown): PrayerSession | null {
  if (!isJsonMap(answer) || answer.success === false) return held
  return parsePrayerSession(isJsonMap(answer.data) ? answer.data : answer)
}

/** When the prayer began for this student; none while it has not, or when the student's group is unknown. */
export function prayerStartFor(
  jenisKelamin: SantriModel['jenisKelamin'],
  session: PrayerSession | null,
): string | null {
  if (!session) return null
  const starts = session.startTimeByGroup
  if (jenisKelamin === 'Laki-laki') return starts.get('PUTRA') ?? null
  if (jenisKelamin === 'Perempuan') return starts.get('PUTRI') ?? null
  const [onlyStart = null] = starts.size === 1 ? starts.values() : []
  return onlyStart
}
