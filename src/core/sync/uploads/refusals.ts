import { MINUTE } from '@/core/time'
import type { KeptKey, Preferences } from '@/platform/preferences'

/** Uploads come once a minute, and a record must not miss its turn by a moment. */
const PAUSES = [1, 2, 4, 8, 15].map(minutes => minutes * MINUTE - 5_000)

interface Refusal {
  /** The record as it was, see `formOf`. */
  readonly form: string
  readonly times: number
  readonly at: number
}

/**
 * What later runs know of earlier ones. Records that the school has refused rest, longer each time, until they change
 * or somebody asks.
 */
export class Refusals {
  readonly #refusals = new Map<string, Refusal>()
  readonly #doubtful = new Map<string, Omit<Refusal, 'times'>>()

  constructor(private readonly preferences: Pick<Preferences, 'update'>) {}

  /**
   * First what has not been tried yet, last what has failed most lately. In trouble the newest come first: what the
   * school cannot take often lies together, and would hold the others up for long.
   */
  async inTurn(channel: string, waiting: readonly number[]): Promise<{ ids: number[]; hasTrouble: boolean }> {
    const others = new Set(waiting)
    const last = await this.#keepLast(channel, ids => ids.filter(id => others.delete(id)))
    const hasTrouble = last.length > 0
    return { ids: [...(hasTrouble ? [...others].reverse() : others), ...last], hasTrouble }
  }

  async putLast(channel: string, id: number): Promise<void> {
    await this.#keepLast(channel, ids => [...ids.filter(each => each !== id), id])
  }

  /** On the device: a service worker lives for one run, and many a page for a minute. */
  async #keepLast(channel: string, change: (ids: number[]) => number[]): Promise<number[]> {
    const key: KeptKey = `upload_last_${channel}`
    let ids: number[] = []
    const write = this.preferences.update(key, old => {
      ids = change(old ? String(old).split(',').map(Number) : [])
      return ids.join() || null
    })
    // A full device has to send all the more.
    await write.catch(() => {})
    return ids
  }

  isResting(id: string, record: object): boolean {
    const refusal = this.#refusals.get(id)
    if (!refusal) return false
    if (refusal.form !== formOf(record)) {
      this.#refusals.delete(id)
      return false
    }
    const elapsed = Date.now() - refusal.at
    // A clock that was set back must not make the pause longer.
    return elapsed >= 0 && elapsed < (PAUSES[refusal.times - 1] ?? 0)
  }

  add(id: string, record: object): void {
    this.#blame(id, formOf(record), Date.now())
  }

  /**
   * The school broke down, or said nothing: it or the record may be to blame. In an outage good records must not rest;
   * one that has been blamed again and again does.
   */
  doubt(id: string, record: object): void {
    if ((this.#refusals.get(id)?.times ?? 0) >= 3) this.add(id, record)
    else this.#doubtful.set(id, { form: formOf(record), at: Date.now() })
  }

  /** The school is there: what it did not take has itself to blame. */
  blameDoubtful(): void {
    for (const [id, { form, at }] of this.#doubtful) this.#blame(id, form, at)
    this.#doubtful.clear()
  }

  #blame(id: string, form: string, at: number): void {
    const times = Math.min((this.#refusals.get(id)?.times ?? 0) + 1, PAUSES.length)
    this.#refusals.set(id, { form, times, at })
  }

  remove(id: string): void {
    this.#doubtful.delete(id)
    this.#refusals.delete(id)
  }

  /** Somebody asks: everything is offered again. */
  clear(): void {
    this.#refusals.clear()
    this.#doubtful.clear()
  }
}

/** Tells whether a record has changed. Hundreds may rest, so their photos count by their length alone. */
const formOf = (record: object) =>
  JSON.stringify(record, (_key, value) =>
    typeof value === 'string' && value.length > 1000 ? value.length : value,
  )
