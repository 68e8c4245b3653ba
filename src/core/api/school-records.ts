import type { SessionScope } from '@/core/session/scope'
import { type Container, Latest, Notifier, notYetShown, type Shown } from '@/core/state'
import { ApiException, serverTroubleText } from './contract'

/** What people are told when something could not be loaded. An answer that the reader cannot use has no sentence. */
export const loadFailureText = (error: unknown): string =>
  error instanceof ApiException ? error.message : serverTroubleText

/**
 * Something that the school is asked for when somebody looks at it, and again with each `reload`. It ends with
 * the person to whom it was answered. An answer that the reader cannot use is a failure too.
 */
export class SchoolRecords<T> extends Notifier<Shown<T>> {
  #requests: Latest | null = null

  constructor(
    container: Container,
    private readonly session: SessionScope,
    private readonly read: (signal: AbortSignal) => Promise<T>,
    /** What an earlier answer told; it is shown until the next one. */
    known: T | null = null,
  ) {
    super(container, { ...notYetShown, value: known })
  }

  protected override start(watching: AbortSignal): void {
    this.#requests = new Latest(AbortSignal.any([watching, this.session.signal]))
    void this.reload()
  }

  /**
   * Never fails: the state tells how it went. An older answer that arrives later changes nothing. While it `isQuiet`,
   * nothing shows that it is under way.
   */
  async reload({ isQuiet = false } = {}): Promise<void> {
    const turn = this.#requests?.next()
    if (!turn?.isCurrent) return
    if (!isQuiet) this.patch({ isLoading: true })
    const change = await this.read(turn.signal).then(
      value => ({ value, failure: false }),
      error => ({
        failure: loadFailureText(error),
        isOffline: error instanceof ApiException && !error.wasSent,
      }),
    )
    if (turn.isCurrent) this.patch({ ...change, isLoading: false })
  }
}
