import { apiClientProvider } from '@/core/api/client'
import type { SchoolApi } from '@/core/api/contract'
import { type SessionScope, sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier, notifierProvider, provider } from '@/core/state'
import { apiErrorText, fetchProfileBundle, type SantriProfileBundle } from './bundle'

/** What is shown stays while it is fetched again. */
export type ProfileBundleState =
  | { readonly stage: 'loading' }
  | { readonly stage: 'loaded'; readonly bundle: SantriProfileBundle; readonly isRefreshing: boolean }
  | { readonly stage: 'failed'; readonly message: string; readonly isRefreshing: boolean }

export const currentUserIdProvider = provider(watch => watch(sessionScopeProvider).userId)

interface SelectedChild {
  /** None is the one that the school puts first. */
  readonly siswaId: string | null
}

/** The child whom a guardian looks at. */
export class SelectedChildNotifier extends Notifier<SelectedChild> {
  selectChild(siswaId: string): void {
    if (siswaId !== this.state.siswaId) this.state = { siswaId }
  }
}

export const selectedChildProvider = notifierProvider((watch, container) => {
  watch(currentUserIdProvider)
  return new SelectedChildNotifier(container, { siswaId: null })
})

interface Surroundings {
  readonly api: Pick<SchoolApi, 'apiGet'>
  readonly session: SessionScope
  readonly siswaId: string | null
}

/** Fetches one student's bundle once for all who watch it, and forgets it when nobody does. */
export class ProfileBundleNotifier extends Notifier<ProfileBundleState> {
  /** None while nobody watches. */
  #requests: Latest | null = null

  constructor(
    container: Container,
    private readonly around: Surroundings,
  ) {
    super(container, { stage: 'loading' })
  }

  protected override start(watching: AbortSignal): void {
    const { session } = this.around
    if (session.userId === null) return
    this.#requests = new Latest(AbortSignal.any([watching, session.signal]))
    watching.addEventListener('abort', () => {
      this.#requests = null
      this.state = { stage: 'loading' }
    })
    this.refreshProfileBundle()
  }

  refreshProfileBundle(): void {
    void this.reloadProfileBundle()
  }

  /** Never fails: the state tells how it went. */
  async reloadProfileBundle(): Promise<void> {
    const turn = this.#requests?.next()
    if (!turn) return
    if (this.state.stage !== 'loading') this.state = { ...this.state, isRefreshing: true }
    const { api, siswaId } = this.around
    const answered = await fetchProfileBundle(api, siswaId, turn.signal).then(
      bundle => ({ stage: 'loaded', bundle, isRefreshing: false }) as const,
      error => ({ stage: 'failed', message: apiErrorText(error), isRefreshing: false }) as const,
    )
    if (turn.isCurrent) this.state = answered
  }
}

/** Built anew for another child or person, or another role: the old one's late answers reach nobody. */
export const santriProfileBundleProvider = notifierProvider(
  (watch, container) =>
    new ProfileBundleNotifier(container, {
      api: watch(apiClientProvider),
      session: watch(sessionScopeProvider),
      ...watch(selectedChildProvider),
    }),
)
