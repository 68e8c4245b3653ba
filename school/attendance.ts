import { isAttended } from '@/core/kegiatan'
import type { Student } from './data/students'
import { wibDate } from './time'

export interface AttendanceRow {
  id: string
  student: Student
  activityId: string
  activityName: string
  time: Date
  status: string
  method: string
  similarity: number | null
  snapshot: string | null
  changedAt: Date
}

const dayKey = ({ student, activityId, time }: Pick<AttendanceRow, 'student' | 'activityId' | 'time'>) =>
  `${student.id}|${activityId}|${wibDate(time)}`

/** Who came to what: one row for each student, activity and day, however often and from wherever it is sent. */
export class AttendanceBook {
  readonly #byDay = new Map<string, AttendanceRow>()
  readonly #keys = new Map<string, string>()
  /** The id of the record that last set a row's state. The row itself keeps the id of its first record. */
  readonly #latest = new Map<string, string>()

  put(row: AttendanceRow) {
    const key = dayKey(row)
    const sameRecord = this.#keys.get(row.id)
    if (sameRecord && sameRecord !== key && this.#byDay.get(sameRecord)?.id === row.id)
      this.#byDay.delete(sameRecord)
    this.#keys.set(row.id, key)

    const present = this.#byDay.get(key)
    // Another device's record is the same attendance. It replaces the row only if the student has come after all.
    const isSame = present?.id === row.id || this.#latest.get(key) === row.id
    const replaces = !present || isSame || (isAttended(row.status) && !isAttended(present.status))
    if (replaces) {
      this.#byDay.set(key, { ...row, id: present?.id ?? row.id })
      this.#latest.set(key, row.id)
    }
    // Marked as changed, so that the next download tells the sender which state counts.
    else present.changedAt = row.changedAt
  }

  rows(matches: (row: AttendanceRow) => boolean = () => true): AttendanceRow[] {
    return [...this.#byDay.values()].filter(matches).sort((a, b) => b.time.getTime() - a.time.getTime())
  }

  /** For a prayer that began later than planned: whoever was recorded as late was in time. */
  forgiveLate(matches: (row: AttendanceRow) => boolean, now: Date) {
    for (const row of this.rows(row => row.status === 'Terlambat' && matches(row)))
      this.put({ ...row, status: 'Hadir', changedAt: now })
  }
}
