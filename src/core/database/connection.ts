import Dexie, { type Transaction } from 'dexie'
import { asDatabaseError, LocalDatabaseError, wasAborted } from './errors'

/**
 * Raise it with every change of a store or an index, and declare no older version. Dexie adds to any database what it
 * lacks. With an older version declared as well, it would first delete the stores that are missing there, with their
 * records.
 */
const VERSION = 2

/** "blocked" waits for another tab to let go of an older version; "outdated" needs this page loaded anew. */
export type DatabaseStage = 'closed' | 'blocked' | 'open' | 'outdated'

interface Named {
  readonly name: string
}

/** The one open handle of a page or service worker. Several of them share the database. */
export class Connection {
  readonly #dexie: Dexie
  #stage: DatabaseStage = 'closed'
  #isNew = false

  constructor(
    name: string,
    private readonly stores: Record<string, string>,
    private readonly onStage?: (stage: DatabaseStage) => void,
    /** Removes something less precious from a full device; false when there is nothing. */
    private readonly makeRoom?: () => Promise<boolean>,
  ) {
    // Without the cache a live query shows only what was committed.
    this.#dexie = new Dexie(name, { chromeTransactionDurability: 'strict', cache: 'disabled' })
    this.#dexie.version(VERSION).stores(stores)
    this.#dexie.on('blocked', () => this.#enter('blocked'))
    this.#dexie.on('versionchange', event => {
      if (event.newVersion) this.#enter('outdated')
    })
    this.#dexie.on('populate', () => {
      this.#isNew = true
    })
    // Dexie opens a newer database too, and code that does not know its indexes would spoil them.
    this.#dexie.on('ready', () => this.#refuseNewer(), true)
  }

  get stage(): DatabaseStage {
    return this.#stage
  }

  /** The device had no database when it was opened: it is a new one, or the browser has lost the old one. */
  get isNew(): boolean {
    return this.#isNew
  }

  /** Also opens anew what the browser has closed. */
  async open(): Promise<void> {
    try {
      await this.#dexie.open()
    } catch (error) {
      throw this.#explain(error)
    }
    this.#enter('open')
  }

  close(): void {
    this.#dexie.close()
    this.#enter('closed')
  }

  /**
   * Runs `work` in one transaction over these collections: all of it is stored, or nothing. It may wait for the
   * database only; fetch, encrypt and resize before.
   */
  write<R>(collections: readonly Named[], work: () => Promise<R>): Promise<R> {
    return this.run(dexie => dexie.transaction('rw', this.#storesOf(collections), async () => await work()))
  }

  /** One look at several collections, as they are at one moment. */
  read<R>(collections: readonly Named[], work: () => Promise<R>): Promise<R> {
    return this.run(dexie => dexie.transaction('r', this.#storesOf(collections), async () => await work()))
  }

  async run<R>(work: (dexie: Dexie) => PromiseLike<R>): Promise<R> {
    // A step inside a transaction cannot be repeated alone, only the whole transaction.
    if (Dexie.currentTransaction) return this.#attempt(work)
    try {
      return await this.#attempt(work)
    } catch (error) {
      if (!(await this.#makeRepeatable(error))) throw error
      return this.#attempt(work)
    }
  }

  async #attempt<R>(work: (dexie: Dexie) => PromiseLike<R>): Promise<R> {
    if (this.#stage !== 'open') throw this.#explain(new LocalDatabaseError('notOpen'))
    const isWhole = !Dexie.currentTransaction
    try {
      return await work(this.#dexie)
    } catch (error) {
      const known = this.#explain(error)
      const isFull = known instanceof LocalDatabaseError && known.reason === 'full'
      if (isFull && isWhole && (await this.makeRoom?.())) return this.run(work)
      throw known
    }
  }

  /** Opens the database again when the browser has closed it. False when another attempt would fail as well. */
  async #makeRepeatable(error: unknown): Promise<boolean> {
    if (this.#stage !== 'open') return false
    const isClosed = error instanceof LocalDatabaseError && error.reason === 'unavailable'
    if (!isClosed && !wasAborted(error)) return false
    await this.open()
    return true
  }

  /** Undoes something in memory when the transaction under way stores nothing. */
  onRollback(undo: () => void): void {
    let transaction: Transaction | undefined = Dexie.currentTransaction
    while (transaction?.parent) transaction = transaction.parent
    transaction?.on('error', undo)
  }

  /** The long texts of "A" lie in "A.longText". */
  #storesOf(collections: readonly Named[]): string[] {
    const names = new Set(collections.map(each => each.name))
    return Object.keys(this.stores).filter(store => names.has(store.replace(/\..*/, '')))
  }

  #refuseNewer(): void {
    const native = this.#dexie.backendDB() as IDBDatabase
    if (native.version >= (VERSION + 1) * 10) {
      this.#enter('outdated')
      throw new LocalDatabaseError('outdated')
    }
  }

  #explain(error: unknown): unknown {
    const known = asDatabaseError(error)
    const outdated = this.#stage === 'outdated' && known instanceof LocalDatabaseError
    return outdated ? new LocalDatabaseError('outdated', error) : known
  }

  #enter(stage: DatabaseStage): void {
    if (this.#stage === 'outdated' || this.#stage === stage) return
    this.#stage = stage
    this.onStage?.(stage)
  }
}
