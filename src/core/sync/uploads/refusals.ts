import { MINUTE } from '@/core/time'

/** Uploads come once a minute, and a record must not miss its turn by a moment. */
const PAUSES = [1, 2, 4, 8, 15].map(minutes => minutes * MINUTE - 5_000)

interface Refusal {
  /** The record as it was. */
  readonly text: string
  readonly times: number
  readonly at: number
}

/**
 * What later runs know of earlier ones. Records that the school has refused rest, longer each time, until they change
 * or somebody asks.
 */
export class Refusals {
  readonly #refusals = new Map<string, Refusal>()
  /** The key of the last record that each channel has offered to a school that was silent. */
  readonly #stops = new Map<string, number>()
  readonly #alone = new Set<string>()

  stopBehind(channel: string, last: number | undefined): void {
    if (last !== undefined) this.#stops.set(channel, last)
  }

  /** First those that the last run of the channel did not reach. */
  inTurn(channel: string, ids: readonly number[]): number[] {
    const last = this.#stops.get(channel) ?? 0
    this.#stops.delete(channel)
    return [...ids.filter(id => id > last), ...ids.filter(id => id <= last)]
  }

  /** Together they got no answer, and one of them may be why. */
  sendAlone(ids: readonly string[]): void {
    for (const id of ids) this.#alone.add(id)
  }

  goesAlone(id: string): boolean {
    return this.#alone.has(id)
  }

  isResting(id: string, record: object): boolean {
    const refusal = this.#refusals.get(id)
    if (!refusal) return false
    if (refusal.text !== JSON.stringify(record)) {
      this.#refusals.delete(id)
      return false
    }
    const elapsed = Date.now() - refusal.at
    // A clock that was set back must not make the pause longer.
    return elapsed >= 0 && elapsed < (PAUSES[refusal.times - 1] ?? 0)
  }

  add(id: string, record: object): void {
    const times = Math.min((this.#refusals.get(id)?.times ?? 0) + 1, PAUSES.length)
    this.#refusals.set(id, { text: JSON.stringify(record), times, at: Date.now() })
  }

  remove(id: string): void {
    this.#alone.delete(id)
    this.#refusals.delete(id)
  }

  /** Somebody asks: everything is offered again. */
  clear(): void {
    this.#refusals.clear()
  }
}
