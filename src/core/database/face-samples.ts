import type { Table } from 'dexie'
import type { Connection } from './connection'

/** Photos as data URLs, by the name of their slot. */
export type SamplePhotos = Record<string, string>

/** Sample photos of face enrolments that the school has not received, by the student's `serverId`. */
export class FaceSamples {
  static readonly store = 'pendingFaceSamples'

  constructor(private readonly connection: Connection) {}

  async get(serverId: string): Promise<SamplePhotos | null> {
    return (await this.#run(table => table.get(serverId))) ?? null
  }

  /** How many photos wait for each student. */
  async counts(): Promise<ReadonlyMap<string, number>> {
    const counts = new Map<string, number>()
    await this.#run(table =>
      table.toCollection().each((photos, { primaryKey }) => {
        counts.set(primaryKey, Object.values(photos).filter(photo => photo?.trim()).length)
      }),
    )
    return counts
  }

  async put(serverId: string, photos: SamplePhotos): Promise<void> {
    await this.#run(table => table.put(photos, serverId))
  }

  delete(serverId: string): Promise<void> {
    return this.#run(table => table.delete(serverId))
  }

  #run<R>(work: (table: Table<SamplePhotos, string>) => PromiseLike<R>): Promise<R> {
    return this.connection.run(dexie => work(dexie.table(FaceSamples.store)))
  }
}
