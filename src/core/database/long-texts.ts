import type { Table } from 'dexie'
import type { Connection } from './connection'

type Row = Record<string, unknown>

/** One long text of each record, by the record's `id`, beside its collection: most lists do without it. */
export class LongTexts {
  constructor(
    private readonly connection: Connection,
    private readonly store: string,
    private readonly field: string,
  ) {}

  /** `rows` have just been stored under these keys, and nothing of them is here yet. */
  async add(ids: readonly number[], texts: readonly unknown[]): Promise<void> {
    const rows = texts.flatMap((text, index) => (text === null ? [] : { id: ids[index], text }))
    if (rows.length > 0) await this.run(table => table.bulkPut(rows))
  }

  async addTo(rows: Row[]): Promise<Row[]> {
    const ids = rows.map(row => row.id as number)
    const found = await this.run(table => (ids.length > 100 ? table.toArray() : table.bulkGet(ids)))
    const texts = new Map(found.map(each => [each?.id, each?.text]))
    for (const row of rows) row[this.field] = texts.get(row.id) ?? null
    return rows
  }

  run<R>(work: (table: Table<Row, number>) => PromiseLike<R>): Promise<R> {
    return this.connection.run(dexie => work(dexie.table(this.store)))
  }
}
