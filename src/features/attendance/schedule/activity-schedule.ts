import { apiClientProvider } from '@/core/api/client'
import { apiPath } from '@/core/api/path'
import { dashboardProvider } from '@/core/dashboard'
import { type KegiatanAbsensiModel, localDataServiceProvider, watchDatabase } from '@/core/database'
import { authNotifierProvider } from '@/core/session/auth'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'
import { kegiatanFromServerMap } from '@/core/sync/download'
import { syncServiceProvider } from '@/core/sync/service'
import { type KegiatanForm, kegiatanBody } from './form'

const MINUTE = 60_000

export interface ActivityScheduleState {
  /** All of the device's, by their start. */
  readonly kegiatan: readonly KegiatanAbsensiModel[]
  /** The school has not been asked yet: an empty list may not be empty. */
  readonly isLoading: boolean
  /** Somebody has asked for a synchronisation. */
  readonly isBusy: boolean
  readonly now: Date
}

const atOpening = (): ActivityScheduleState => ({
  kegiatan: [],
  isLoading: true,
  isBusy: false,
  now: new Date(),
})

/** The school keeps the schedule; this device changes it there, and then takes the whole list over. */
export class ActivityScheduleNotifier extends Notifier<ActivityScheduleState> {
  readonly #loads: Latest

  constructor(container: Container, session: AbortSignal) {
    super(container, atOpening())
    this.#loads = new Latest(session)
  }

  protected override start(watching: AbortSignal): void {
    this.state = atOpening()
    const db = this.container.get(localDataServiceProvider)
    watchDatabase(
      () => db.getAllKegiatan(),
      kegiatan => this.patch({ kegiatan }),
      watching,
    )
    const clock = setInterval(() => this.patch({ now: new Date() }), MINUTE)
    watching.addEventListener('abort', () => clearInterval(clock))
    void this.refreshScheduleScreen()
  }

  async refreshScheduleScreen(): Promise<void> {
    await Promise.all([this.#refreshProfile(), this.loadKegiatanFromServer({ refreshAfter: false })])
    await this.#loadDashboard()
    this.patch({ isLoading: false })
  }

  /** Never fails: without the school, the device's own list stays. */
  async loadKegiatanFromServer({ refreshAfter = true } = {}): Promise<void> {
    const { signal } = this.#loads.next()
    try {
      const answer = await this.container.get(apiClientProvider).apiGet('absensi/kegiatan', { signal })
      const list = Array.isArray(answer) ? answer : (answer as { data?: unknown } | null)?.data
      // An older list must not bring back what was deleted meanwhile.
      if (Array.isArray(list) && !signal.aborted) {
        await kegiatanFromServerMap(this.container.get(localDataServiceProvider).database, list)
      }
    } catch (error) {
      console.debug(`Error loading kegiatan: ${error}`)
    }
    if (refreshAfter) await this.#loadDashboard()
  }

  async syncSchedules(): Promise<void> {
    this.patch({ isBusy: true })
    try {
      // The person may have been given new rights.
      await this.#refreshProfile()
      await this.container
        .get(syncServiceProvider.notifier)
        .syncAll()
        .catch(() => false)
      await this.loadKegiatanFromServer()
    } finally {
      this.patch({ isBusy: false })
    }
  }

  /** Rejects with the school's reason. `loadKegiatanFromServer` follows once the form is closed. */
  async save(kegiatan: KegiatanAbsensiModel | null, form: KegiatanForm): Promise<void> {
    const api = this.container.get(apiClientProvider)
    if (kegiatan) await api.apiPut(apiPath`absensi/kegiatan/${kegiatan.serverId}`, kegiatanBody(form))
    else await api.apiPost('absensi/kegiatan', kegiatanBody(form))
  }

  async delete({ serverId }: KegiatanAbsensiModel): Promise<void> {
    await this.container.get(apiClientProvider).apiDelete(apiPath`absensi/kegiatan/${serverId}`)
  }

  #refreshProfile(): Promise<void> {
    return this.container.get(authNotifierProvider.notifier).refreshProfile()
  }

  #loadDashboard(): Promise<void> {
    return this.container.get(dashboardProvider.notifier).loadDashboard({ silent: true })
  }
}

export const activityScheduleProvider = notifierProvider(
  (watch, container) => new ActivityScheduleNotifier(container, watch(sessionScopeProvider).signal),
)
