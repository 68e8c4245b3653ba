import { type Container, Notifier, notifierProvider, provider } from '@/core/state'

/** Who works with the application now, and as what. What belongs to that person ends with `signal`. */
export interface SessionScope {
  readonly userId: string | null
  readonly role: string | null
  readonly signal: AbortSignal
}

/**
 * Sign-in, sign-out and a role switch end the scope and open a new one. Requests, sync runs, caches and
 * notifiers that belong to somebody hang on it: an answer that arrives after its scope has ended changes
 * nothing, except that records which the school has confirmed are marked as sent.
 */
export class SessionScopeNotifier extends Notifier<SessionScope> {
  #ending = new AbortController()

  constructor(container: Container) {
    const ending = new AbortController()
    super(container, { userId: null, role: null, signal: ending.signal })
    this.#ending = ending
  }

  open(userId: string, role: string): SessionScope {
    return this.#replace(userId, role)
  }

  close(): SessionScope {
    return this.#replace(null, null)
  }

  /** Stops what belongs to the session while its remains are cleared away; `open` or `close` follows. */
  end(): void {
    this.#ending.abort(new DOMException('The session has ended', 'AbortError'))
  }

  #replace(userId: string | null, role: string | null): SessionScope {
    const next = new AbortController()
    const scope = { userId, role, signal: next.signal }
    this.state = scope
    this.end()
    this.#ending = next
    return scope
  }
}

export const sessionScopeProvider = notifierProvider(
  (_watch, container) => new SessionScopeNotifier(container),
)

/** Changes with the person only, not with their role. */
export const currentUserIdProvider = provider(watch => watch(sessionScopeProvider).userId)
