import { type KegiatanAbsensiModel, type LocalDataService, localDataServiceProvider } from '@/core/database'
import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'
import { type SyncService, syncServiceProvider } from '@/core/sync/service'
import { isAnotherDay } from '../rules'
import { currentOrNearestKegiatan } from './rules'

const MINUTE = 60_000

export interface ActivityPickerState {
  /** Today's, by their start. */
  readonly kegiatan: readonly KegiatanAbsensiModel[]
  /** The one that runs now, or whose start is nearest. */
  readonly current: KegiatanAbsensiModel | null
  readonly selectedKegiatan: KegiatanAbsensiModel | null
  readonly isLoading: boolean
  /** The device's records could not be read: an empty list may not be empty. */
  readonly hasLoadFailed: boolean
  readonly now: Date
}

const atOpening = (): ActivityPickerState => ({
  kegiatan: [],
  current: null,
  selectedKegiatan: null,
  isLoading: true,
  hasLoadFailed: false,
  now: new Date(),
})

export class ActivityPickerNotifier extends Notifier<ActivityPickerState> {
  readonly #loads = new Latest()
  /** What the person picked stays picked, whatever a synchronisation brings. */
  #chosenId: string | null = null

  constructor(
    container: Container,
    private readonly db: LocalDataService,
    private readonly sync: SyncService,
  ) {
    super(container, atOpening())
  }

  protected override start(watching: AbortSignal): void {
    this.state = atOpening()
    this.#chosenId = null
    void this.#open()
    let { isSyncing } = this.sync.state
    const unwatch = this.container.sub(this.sync.stateAtom, () => {
      const hasFinished = isSyncing && !this.sync.state.isSyncing
      isSyncing = this.sync.state.isSyncing
      if (hasFinished) void this.loadPickerKegiatan()
    })
    const clock = setInterval(() => this.#passMinute(), MINUTE)
    watching.addEventListener('abort', () => {
      unwatch()
      clearInterval(clock)
      this.#loads.cancel()
    })
  }

  /** A device without a single activity has missed them: a reload may have cut its first download short. */
  async #open(): Promise<void> {
    await this.loadPickerKegiatan()
    const { kegiatan, hasLoadFailed } = this.state
    if (kegiatan.length > 0 || hasLoadFailed || (await this.db.getAllKegiatan()).length > 0) return
    await this.syncAndReloadKegiatan()
  }

  select(selectedKegiatan: KegiatanAbsensiModel): void {
    this.#chosenId = selectedKegiatan.serverId
    this.patch({ selectedKegiatan })
  }

  async loadPickerKegiatan(): Promise<void> {
    const turn = this.#loads.next()
    try {
      const now = new Date()
      const kegiatan = await this.db.getKegiatanForDay(now)
      if (!turn.isCurrent) return
      const current = currentOrNearestKegiatan(kegiatan, now)
      // On a new device the first synchronisation brings the activities.
      const isLoading = kegiatan.length === 0 && this.sync.state.isSyncing
      const selectedKegiatan = kegiatan.find(each => each.serverId === this.#chosenId) ?? current
      this.state = { kegiatan, current, selectedKegiatan, now, isLoading, hasLoadFailed: false }
    } catch (error) {
      console.debug(`Error loading kegiatan: ${error}`)
      if (turn.isCurrent) this.patch({ isLoading: false, hasLoadFailed: true })
    }
  }

  /** Pulling the list shows its own progress. Without the school, the device's activities stay. */
  async syncAndReloadKegiatan({ isPulled = false } = {}): Promise<void> {
    if (!isPulled) this.patch({ isLoading: true })
    await this.sync.syncAll().catch(() => false)
    await this.loadPickerKegiatan()
  }

  /** A picker left open overnight offers the new day's activities. */
  #passMinute(): void {
    const before = this.state.now
    const now = new Date()
    this.patch({ now })
    if (isAnotherDay(before, now)) void this.loadPickerKegiatan()
  }
}

export const activityPickerProvider = notifierProvider(
  (watch, container) =>
    new ActivityPickerNotifier(
      container,
      watch(localDataServiceProvider),
      watch(syncServiceProvider.notifier),
    ),
)
