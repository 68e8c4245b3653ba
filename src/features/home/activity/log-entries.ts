import type {
  AttendanceModel,
  BukuTamuModel,
  IzinKeluarModel,
  PatrolModel,
  PelanggaranModel,
} from '@/core/database'
import { formatWib } from '@/core/time'

export interface ActivityLogEntry {
  /** One record can give two entries. */
  readonly key: string
  readonly kind: 'attendance' | 'patrol' | 'violation' | 'permit' | 'guest'
  readonly time: Date
  readonly title: string
  readonly subtitle: string
  /** What stands at the end of the line: whether the school has the record, or a word about it. */
  readonly trailing: { readonly isSent: boolean } | { readonly text: string } | null
}

export interface UserRecords {
  readonly attendances: readonly AttendanceModel[]
  readonly patrols: readonly PatrolModel[]
  readonly violations: readonly PelanggaranModel[]
  readonly permits: readonly IzinKeluarModel[]
  readonly guests: readonly BukuTamuModel[]
}

const clock = (time: Date) => formatWib(time, 'HH:mm')

/** Newest first. */
export function logEntriesOf(records: UserRecords): ActivityLogEntry[] {
  const entries: ActivityLogEntry[] = [
    ...records.attendances.flatMap(attendanceEntries),
    ...records.patrols.map(({ localId, postName, scanTime, synced }) => ({
      key: `patrol ${localId}`,
      kind: 'patrol' as const,
      time: scanTime,
      title: postName,
      subtitle: `Patroli Pos · ${clock(scanTime)}`,
      trailing: { isSent: synced },
    })),
    ...records.violations.map(({ localId, studentName, ruleName, points, timestamp }) => ({
      key: `violation ${localId}`,
      kind: 'violation' as const,
      time: timestamp,
      title: studentName,
      subtitle: `Catat Pelanggaran · ${ruleName} · ${clock(timestamp)}`,
      trailing: { text: `-${points} Pts` },
    })),
    ...records.permits.map(({ localId, studentName, exitTime, actualReturnTime, status }) => ({
      key: `permit ${localId}`,
      kind: 'permit' as const,
      time: exitTime,
      title: studentName,
      subtitle: `Izin Keluar · Keluar ${clock(exitTime)}${actualReturnTime ? ` · Kembali ${clock(actualReturnTime)}` : ''}`,
      trailing: { text: status === 'kembali' ? 'Kembali' : 'Keluar' },
    })),
    ...records.guests.map(({ localId, guestName, purpose, entryTime }) => ({
      key: `guest ${localId}`,
      kind: 'guest' as const,
      time: entryTime,
      title: guestName,
      subtitle: `Kunjungan Tamu · ${purpose} · ${clock(entryTime)}`,
      trailing: null,
    })),
  ]
  return entries.sort((a, b) => b.time.getTime() - a.time.getTime())
}

function attendanceEntries({ localId, checkInTime, checkOutTime, status, synced }: AttendanceModel) {
  const entry = (time: Date | null, way: 'Masuk' | 'Pulang'): ActivityLogEntry[] =>
    time
      ? [
          {
            key: `${way} ${localId}`,
            kind: 'attendance',
            time,
            title: `Absen ${way} Satpam`,
            subtitle: `Kehadiran ${way} · ${status}`,
            trailing: { isSent: synced },
          },
        ]
      : []
  return [...entry(checkInTime, 'Masuk'), ...entry(checkOutTime, 'Pulang')]
}

/** The days of the school in the order in which they first occur, each with its entries. */
export function groupLogEntriesByDay(
  entries: readonly ActivityLogEntry[],
): ReadonlyMap<string, ActivityLogEntry[]> {
  const days = new Map<string, ActivityLogEntry[]>()
  for (const entry of entries) {
    const day = formatWib(entry.time, 'EEEE, d MMMM yyyy')
    const ofDay = days.get(day)
    if (ofDay) ofDay.push(entry)
    else days.set(day, [entry])
  }
  return days
}
