import type { Table } from 'dexie'
import type { Connection } from './connection'

type StoredRow = Record<string, unknown>

/** The long text of each record, by the record's `id`. */
export class LongTexts {
  constructor(
    private readonly connection: Connection,
    private readonly store: string,
    private readonly field: string,
  ) {}

  /** Takes the texts out of rows that are about to be stored; the result puts them away under the rows' keys. */
  takeFrom(rows: readonly StoredRow[]): (ids: readonly number[]) => Promise<unknown> {
    const texts = rows.map(row => row[this.field])
    for (const row of rows) delete row[this.field]
    return ids => {
      const stored = texts.flatMap((text, index) => (text === null ? [] : { id: ids[index], text }))
      return this.run(table => table.bulkPut(stored))
    }
  }

  /** Records that an older version has stored still contain their long text. */
  async addTo(rows: StoredRow[]): Promise<StoredRow[]> {
    const ids = rows.map(row => row.id as number)
    const found = await this.run(table => (ids.length > 1000 ? table.toArray() : table.bulkGet(ids)))
    const texts = new Map(found.map(each => [each?.id, each?.text]))
    for (const row of rows) row[this.field] = texts.get(row.id) ?? row[this.field] ?? null
    return rows
  }

  run<R>(work: (table: Table<StoredRow, number>) => PromiseLike<R>): Promise<R> {
    return this.connection.run(dexie => work(dexie.table(this.store)))
  }
}
