import { MINUTE } from '@/core/time'
import { ApiException } from './contract'

/** Who sends the same later than this means another record. */
const SAME_MS = 10 * MINUTE
/** A proxy says so when it has lost the school on the way. */
const noAnswer: readonly (number | null)[] = [null, 502, 504]

interface Unanswered {
  readonly list: string
  readonly key: string
  readonly since: number
}

/**
 * The keys of new records. One whose answer is awaited or lost keeps its key: who presses again means the same record,
 * and the school makes one of both.
 */
export class RecordKeys {
  readonly #unanswered = new Map<string, Unanswered>()

  /** `list` is the path under which the school keeps such records. */
  async send<T>(list: string, content: unknown, send: (key: string) => Promise<T>): Promise<T> {
    const record = JSON.stringify([list, content])
    const earlier = this.#unanswered.get(record)
    const isSame = earlier !== undefined && Date.now() - earlier.since < SAME_MS
    const sent = isSame ? earlier : { list, key: crypto.randomUUID(), since: Date.now() }
    this.#unanswered.set(record, sent)
    let isLost = false
    try {
      return await send(sent.key)
    } catch (error) {
      // A 401 refuses the session, and says nothing of what an earlier request has made.
      const unsaid = isSame ? [401, ...noAnswer] : noAnswer
      isLost = error instanceof ApiException && unsaid.includes(error.statusCode)
      throw error
    } finally {
      // The same record may have been sent twice at once, and only one answer lost.
      if (isLost) this.#unanswered.set(record, sent)
      else this.#unanswered.delete(record)
    }
  }

  /** What was made in its list may be gone again, or another by now: from now on the same is a new one. */
  noteChange(path: string): void {
    for (const [record, { list }] of this.#unanswered) {
      if (path.startsWith(`${list}/`)) this.#unanswered.delete(record)
    }
  }
}
