import { MINUTE } from '@/core/time'
import { ApiException, isLost, type RecordOptions } from './contract'

/** The same data, sent later than this, is another record. */
export const SAME_RECORD_MS = 10 * MINUTE
/** The answer refuses the person who asks. It does not tell what an earlier request has made. */
const refusesAsker = (answer: unknown): answer is ApiException =>
  answer instanceof ApiException && [401, 403, 429].includes(answer.statusCode ?? 0)

interface Unanswered {
  readonly list: string
  readonly key: string
  readonly since: number
  /** Aborts when nobody wants the record any more. */
  readonly givenUp?: AbortSignal
}

/**
 * The keys of new records. While the answer is awaited or lost, a record keeps its key: if somebody presses again, the
 * school recognises it and makes only one. The data may hold cards and PINs, so it is forgotten as soon as possible.
 */
export class RecordKeys {
  #unanswered = new Map<string, Unanswered>()

  /** `list` is the path under which the school keeps such records. */
  async send(
    list: string,
    data: unknown,
    { same = data, occasion, isDefinite = answer => !isLost(answer), givenUp }: RecordOptions,
    send: (key: string) => Promise<unknown>,
  ): Promise<unknown> {
    const record = JSON.stringify([list, same, occasion])
    const unanswered = this.#unanswered
    const earlier = unanswered.get(record)
    const isSame = earlier !== undefined && Date.now() - earlier.since < SAME_RECORD_MS
    const sent = { list, key: isSame ? earlier.key : crypto.randomUUID(), since: Date.now(), givenUp }
    const forget = () => {
      if (unanswered.get(record)?.key === sent.key) unanswered.delete(record)
    }
    unanswered.set(record, sent)
    givenUp?.addEventListener('abort', forget)
    const ending = await send(sent.key).then(
      answer => ({ answer, isError: false }),
      (error: unknown) => ({ answer: error, isError: true }),
    )
    const refusal = isSame && refusesAsker(ending.answer) ? ending.answer : null
    const isStillOpen = !isDefinite(ending.answer) || refusal !== null
    if (isStillOpen && !givenUp?.aborted && unanswered === this.#unanswered) {
      // The same record may have been sent twice at once, and only one answer lost.
      unanswered.set(record, sent)
      setTimeout(() => unanswered.get(record) === sent && unanswered.delete(record), SAME_RECORD_MS)
    } else forget()
    // Without the status: what became of the earlier request is still unknown.
    if (refusal) throw new ApiException(refusal.message, null, { said: refusal.said })
    if (ending.isError) throw ending.answer
    return ending.answer
  }

  /** A record of this list was changed or deleted, so the same data, sent from now on, is a new record. */
  noteChange(path: string): void {
    for (const [record, { list, givenUp }] of this.#unanswered) {
      if (!givenUp && path.startsWith(`${list}/`)) this.#unanswered.delete(record)
    }
  }

  /** For the next person. */
  forgetAll(): void {
    this.#unanswered = new Map()
  }
}
