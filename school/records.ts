import { type Fields, textOf } from './fields'
import { newestFirst } from './wire'

interface Stored {
  item: Fields
  changedAt: Date
}

interface TableRules {
  /** The time that every record must have. */
  time?: string
  /** The end of a visit, a shift or a leave: an older copy without it must not open the record again. */
  closing?: string
}

const tables = {
  attendances: { closing: 'checkOutTime' },
  patrols: { time: 'scanTime' },
  activityLogs: { time: 'timestamp' },
  screenTimeLogs: { closing: 'shiftOutTime' },
  guests: { time: 'entryTime', closing: 'exitTime' },
  exitPermits: { time: 'exitTime', closing: 'actualReturnTime' },
  violations: { time: 'timestamp' },
} satisfies Record<string, TableRules>

export type TableName = keyof typeof tables
export const tableNames = Object.keys(tables) as TableName[]

const utcTime = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?Z$/

/** What devices record and send: each record once, known by the id that the device gave it. */
export class RecordTable {
  readonly #stored = new Map<string, Stored>()

  constructor(
    private readonly rules: TableRules,
    private readonly now: () => Date,
    private readonly knowsStudent: (id: string) => boolean,
  ) {}

  /** False when the record can't be taken; the device keeps it and offers it again. */
  put(item: Fields): boolean {
    const { time, closing } = this.rules
    const id = textOf(item.id)
    const student = textOf(item.studentId)
    if (!id || (student && !this.knowsStudent(student))) return false
    if (time && !utcTime.test(textOf(item[time]))) return false
    const known = this.#stored.get(id)?.item
    const outdated = closing && known?.[closing] && !item[closing]
    // Marked as changed, so that the next download corrects a device that has sent an old copy.
    this.#stored.set(id, { item: outdated ? known : { ...known, ...item }, changedAt: this.now() })
    return true
  }

  get(id: string) {
    return this.#stored.get(id)?.item
  }

  /** The latest first, where the records have a time. */
  all(): Fields[] {
    const { time } = this.rules
    const items = this.changedSince(new Date(0))
    return time ? items.sort(newestFirst(item => item[time])) : items
  }

  changedSince(since: Date): Fields[] {
    return [...this.#stored.values()].filter(({ changedAt }) => changedAt >= since).map(({ item }) => item)
  }
}

export type Records = Record<TableName, RecordTable>

export const createRecords = (now: () => Date, knowsStudent: (id: string) => boolean) =>
  Object.fromEntries(
    tableNames.map(name => [name, new RecordTable(tables[name], now, knowsStudent)]),
  ) as Records
