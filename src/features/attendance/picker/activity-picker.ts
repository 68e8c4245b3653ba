import {
  type KegiatanAbsensiModel,
  type LocalDataService,
  localDataServiceProvider,
  watchQuery,
} from '@/core/database'
import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'
import { type SyncService, syncServiceProvider } from '@/core/sync/service'
import { MINUTE } from '@/core/time'
import { isAnotherDay } from '../rules'
import { currentOrNearestKegiatan } from './rules'

export interface ActivityPickerState {
  /** Today's, by their start. */
  readonly kegiatan: readonly KegiatanAbsensiModel[]
  /** The one that runs now, or whose start is nearest. */
  readonly current: KegiatanAbsensiModel | null
  readonly selectedKegiatan: KegiatanAbsensiModel | null
  readonly isLoading: boolean
  /** A text when the device could not read the activities, true when the synchronisation failed. */
  readonly failure: string | boolean
  readonly now: Date
}

const atOpening = (): ActivityPickerState => ({
  kegiatan: [],
  current: null,
  selectedKegiatan: null,
  isLoading: true,
  failure: false,
  now: new Date(),
})

export class ActivityPickerNotifier extends Notifier<ActivityPickerState> {
  readonly #loads = new Latest()
  /** What the person picked stays picked, whatever a synchronisation brings. */
  #chosenId: string | null = null
  #loadedAt = new Date()

  constructor(
    container: Container,
    private readonly db: LocalDataService,
    private readonly sync: SyncService,
    /** A desk goes on with its activity even if somebody deletes it meanwhile. */
    private readonly isOfDesk = false,
  ) {
    super(container, atOpening())
  }

  protected override start(watching: AbortSignal): void {
    this.state = atOpening()
    this.#chosenId = null
    // Reports what is there at the beginning, and then what the synchronisation brings.
    const activities = this.db.database.kegiatanAbsensiCollection.find()
    const load = () => void this.loadPickerKegiatan()
    watchQuery(activities, load, watching, load)
    const clock = setInterval(() => this.#passMinute(), MINUTE)
    watching.addEventListener('abort', () => {
      clearInterval(clock)
      this.#loads.cancel()
    })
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
      const kept = this.isOfDesk && !isAnotherDay(this.#loadedAt, now) ? this.state.selectedKegiatan : null
      this.#loadedAt = now
      const selectedKegiatan = kegiatan.find(each => each.serverId === this.#chosenId) ?? kept ?? current
      this.state = { kegiatan, current, selectedKegiatan, now, isLoading: false, failure: false }
    } catch (error) {
      console.debug(`Error loading kegiatan: ${error}`)
      if (turn.isCurrent)
        this.patch({ isLoading: false, failure: 'Jadwal kegiatan di perangkat ini tidak dapat dibuka.' })
    }
  }

  /** Pulling the list shows its own progress. Without the school, the device's activities stay. */
  async syncAndReloadKegiatan({ isPulled = false } = {}): Promise<void> {
    if (!isPulled) this.patch({ isLoading: true })
    const { lastFullSyncAt } = this.sync.state
    await this.sync.syncNow().catch(() => false)
    await this.loadPickerKegiatan()
    // A synchronisation that could not send every record has still brought the newest activities.
    if (this.sync.state.lastFullSyncAt === lastFullSyncAt) this.patch({ failure: true })
  }

  /** A picker left open marks the next activity when it begins, and offers the new day's after midnight. */
  #passMinute(): void {
    const { kegiatan, now: before, selectedKegiatan } = this.state
    const now = new Date()
    const current = currentOrNearestKegiatan(kegiatan, now)
    this.patch({ now, current, selectedKegiatan: this.#chosenId === null ? current : selectedKegiatan })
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
