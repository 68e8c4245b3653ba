import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest } from '@/core/state'
import { keepRenewed, type Renewal } from './renewal'

/**
 * The requests of a list that the school sends page by page. A new request replaces the one before it, and all of them
 * end when the person leaves the list or signs out. The list is also kept new (see `keepRenewed`): `renew` should ask
 * for as many pages as are shown, so that nobody loses their place.
 */
export class PageRequests extends Latest {
  /** False until the newest request for the first page is answered. The answer to a later page does not change it. */
  #isRenewed = false

  constructor(container: Container, renewal: Omit<Renewal, 'hasFailed'>, watching: AbortSignal) {
    super(AbortSignal.any([watching, container.get(sessionScopeProvider).signal]))
    keepRenewed(container, { ...renewal, hasFailed: () => !this.#isRenewed }, watching)
  }

  /**
   * Gives what `read` has found, or null when the request was replaced or has ended. Say `isFirst` when `read` begins
   * with the first page.
   */
  async ask<T>(isFirst: boolean, read: (signal: AbortSignal) => Promise<T>): Promise<T | null> {
    const turn = this.next()
    if (!turn.isCurrent) return null
    if (isFirst) this.#isRenewed = false
    try {
      const found = await read(turn.signal)
      if (!turn.isCurrent) return null
      this.#isRenewed ||= isFirst
      return found
    } catch (error) {
      if (!turn.isCurrent) return null
      throw error
    }
  }
}
