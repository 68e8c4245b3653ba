import { MINUTE } from '@/core/time'
import type { KeptKey, Preferences } from '@/platform/preferences'

/** A little less than whole minutes: uploads run once a minute, and a record must not miss one by a moment. */
const PAUSES = [1, 2, 4, 8, 15].map(minutes => minutes * MINUTE - 5_000)

interface Refusal {
  /** The record as it was, see `formOf`. */
  readonly form: string
  readonly times: number
  readonly at: number
}

/**
 * What one run remembers for the next ones of the same person and role. A record that the school has refused rests,
 * longer each time, until it changes or somebody asks for a synchronisation.
 */
export class Refusals {
  readonly #refusals = new Map<string, Refusal>()
  /** Not taken while nobody knew whether the record or the school was to blame. */
  readonly #doubtful = new Map<string, Omit<Refusal, 'times'>>()

  constructor(private readonly preferences: Pick<Preferences, 'update'>) {}

  /**
   * The order in which the waiting records go up: those that have failed come last, the latest failure at the very end.
   * If there are any, the newest of the others come first. Records that the school cannot take often lie together, and
   * would hold up the good ones for long.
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

  /** Stored on the device, because a service worker lives for one run only, and many pages for a minute. */
  async #keepLast(channel: string, change: (ids: number[]) => number[]): Promise<number[]> {
    const key: KeptKey = `upload_last_${channel}`
    let ids: number[] = []
    const write = this.preferences.update(key, old => {
      ids = change(old ? String(old).split(',').map(Number) : [])
      return ids.join() || null
    })
    // A full device cannot store the order. It has to send its records all the same.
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

  /** The record is to blame, so it rests. */
  add(id: string, record: object): void {
    this.#blame(id, formOf(record), Date.now())
  }

  /**
   * The school broke down, or said nothing, and either it or the record may be to blame. In an outage good records must
   * not rest, so this waits for `blameDoubtful`. Only a record that has been blamed several times before rests at once.
   */
  doubt(id: string, record: object): void {
    if ((this.#refusals.get(id)?.times ?? 0) >= 3) this.add(id, record)
    else this.#doubtful.set(id, { form: formOf(record), at: Date.now() })
  }

  /** The school has taken something, so it works: the doubtful records are to blame themselves. */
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

  /** Somebody asks for a synchronisation: every record may go up again. */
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
