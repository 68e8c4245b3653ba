import { MINUTE } from '@/core/time'
import { ApiException, isLost, type RecordOptions } from './contract'

/** The same data, sent later than this, is another record. */
const SAME_MS = 10 * MINUTE
/** The answer is about the person who asks, and says nothing of what an earlier request has made. */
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
 * The keys of new records. One whose answer is awaited or lost keeps its key: who presses again means the same record,
 * and the school makes one of both. Cards and PINs are among the contents, so nothing stays for longer than it counts.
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
    const isSame = earlier !== undefined && Date.now() - earlier.since < SAME_MS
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
      setTimeout(() => unanswered.get(record) === sent && unanswered.delete(record), SAME_MS)
    } else forget()
    // The earlier request has still no answer.
    if (refusal) throw new ApiException(refusal.message, null, { said: refusal.said })
    if (ending.isError) throw ending.answer
    return ending.answer
  }

  /** What was made in its list may be gone again, or another by now: from now on the same is a new one. */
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
