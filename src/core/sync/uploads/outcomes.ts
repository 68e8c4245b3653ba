import { ApiException } from '@/core/api/contract'
import type { Stored } from '@/core/database'
import type { Refusals } from './refusals'

/**
 * How a request has ended. "refused": the school does not want what was sent. "broken": its server has failed, perhaps
 * because of what was sent. "silent": no answer, or one that says nothing about what was sent.
 */
export type Outcome = 'taken' | 'refused' | 'broken' | 'silent'

export function outcomeOf(error: unknown): Outcome {
  const status = (error instanceof ApiException && error.statusCode) || 0
  if (status === 500) return 'broken'
  return [400, 409, 413, 422].includes(status) ? 'refused' : 'silent'
}

interface Sent {
  readonly id: string
  readonly record: Stored<object>
}

/** Follows the requests of one run, and decides which records rest and when the run is over. */
export class RunOutcomes {
  #isSchoolThere = false
  #silences = 0
  #inVain = 0

  constructor(
    private readonly refusals: Refusals,
    private readonly channel: string,
  ) {}

  /** Two silences end a run, because each costs much more time than a refusal. */
  get isOver(): boolean {
    return this.#silences > 1 || this.#inVain >= 20
  }

  async note(outcome: Outcome, sent: readonly Sent[]): Promise<void> {
    this.#silences = outcome === 'silent' ? this.#silences + 1 : 0
    this.#inVain = outcome === 'taken' ? 0 : this.#inVain + 1
    if (outcome === 'taken') {
      this.#isSchoolThere = true
      this.refusals.blameDoubtful()
      return
    }
    const [first, ...others] = sent
    if (!first) return
    await this.refusals.putLast(this.channel, first.record.id)
    // Nobody knows yet which of several records is to blame.
    if (others.length > 0) return
    if (outcome === 'refused' || this.#isSchoolThere) this.refusals.add(first.id, first.record)
    else this.refusals.doubt(first.id, first.record)
  }
}
