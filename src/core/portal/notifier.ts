import { apiClientProvider } from '@/core/api/client'
import { ApiException, apiErrorText, type SchoolApi } from '@/core/api/contract'
import { SchoolRecords } from '@/core/api/school-records'
import { platformProvider } from '@/core/device'
import { type SessionScope, sessionScopeProvider } from '@/core/session/scope'
import { type Container, Notifier, notifierProvider, notYetShown, provider } from '@/core/state'
import { fetchProfileBundle, type SantriProfileBundle } from './bundle'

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
export class ProfileBundleNotifier extends SchoolRecords<SantriProfileBundle> {
  constructor(
    container: Container,
    private readonly around: Surroundings,
  ) {
    const { api, session, siswaId } = around
    super(container, session, signal =>
      fetchProfileBundle(api, siswaId, signal).catch(error => {
        throw new ApiException(apiErrorText(error))
      }),
    )
  }

  protected override start(watching: AbortSignal): void {
    if (this.around.session.userId === null) return
    watching.addEventListener('abort', () => {
      this.state = notYetShown
    })
    super.start(watching)
    // The home screen watches all day: who takes the phone out in the evening must not see the morning's balance.
    this.container
      .get(platformProvider)
      .lifecycle.watch(state => void (state === 'resumed' && this.reload()), watching)
  }

  refreshProfileBundle(): void {
    void this.reload()
  }

  /** Never fails: the state tells how it went. */
  reloadProfileBundle(): Promise<void> {
    return this.reload()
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
