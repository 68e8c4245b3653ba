import { apiClientProvider } from '@/core/api/client'
import { connectivityServiceProvider } from '@/core/api/connectivity'
import { type SessionScope, sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'
import { profileErrorText, SantriProfileRepository } from './fetch'
import type { SantriProfileRecord } from './record'

/** A face is looked for, its student's profile is on its way, or it is shown. */
export type ProfileStage =
  | { readonly stage: 'scanning'; readonly profileError: string | null }
  | { readonly stage: 'loading'; readonly loadingName: string }
  | { readonly stage: 'shown'; readonly profile: SantriProfileRecord }

const scanning: ProfileStage = { stage: 'scanning', profileError: null }

/** Staff open the profile of the student whose face was recognised. Nothing of it stays on the device. */
export class SantriProfileNotifier extends Notifier<ProfileStage> {
  #loads: Latest | null = null

  constructor(
    container: Container,
    private readonly session: SessionScope,
    private readonly repository: SantriProfileRepository,
  ) {
    super(container, scanning)
  }

  protected override start(watching: AbortSignal): void {
    this.#loads = new Latest(AbortSignal.any([watching, this.session.signal]))
    watching.addEventListener('abort', () => {
      this.state = scanning
    })
  }

  /** The scanner goes on while a profile loads: further faces change nothing. */
  async openSantriProfile({ serverId, nama }: { serverId: string; nama: string }): Promise<void> {
    if (this.state.stage !== 'scanning') return
    const load = this.#loads?.next()
    if (!load?.isCurrent) return
    this.state = { stage: 'loading', loadingName: nama }
    const next = await this.repository.fetchSantriProfile(serverId, load.signal).then(
      (profile): ProfileStage => ({ stage: 'shown', profile }),
      (error): ProfileStage => ({ stage: 'scanning', profileError: profileErrorText(error) }),
    )
    if (load.isCurrent) this.state = next
  }

  /** Leaves the profile, or closes the last failure. */
  scanAgain(): void {
    this.#loads?.cancel()
    this.state = scanning
  }
}

export const santriProfileProvider = notifierProvider((watch, container) => {
  const api = watch(apiClientProvider)
  const connectivity = watch(connectivityServiceProvider)
  return new SantriProfileNotifier(
    container,
    watch(sessionScopeProvider),
    new SantriProfileRepository(
      (path, options) => api.apiGet(path, options),
      () => connectivity.hasConnection(),
    ),
  )
})
