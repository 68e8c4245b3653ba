import { platformProvider } from '@/core/device'
import { avatarCacheProvider } from '@/core/media'
import { type Container, Notifier, notifierProvider, provider } from '@/core/state'
import { DataSaverService } from './service'
import type { DataSaverSettings } from './settings'

export const dataSaverServiceProvider = provider(
  watch => new DataSaverService(watch(platformProvider).preferences),
)

export class DataSaverNotifier extends Notifier<DataSaverSettings> {
  #userChanged = false
  /** Settles when the state holds the stored settings. */
  readonly loaded: Promise<void>

  constructor(
    container: Container,
    private readonly service: DataSaverService,
  ) {
    super(container, service.cachedDataSaverSettings)
    this.loaded = this.refreshDataSaverSettings()
  }

  /** What the person has changed meanwhile stays. */
  async refreshDataSaverSettings(): Promise<void> {
    const loaded = await this.service.loadDataSaverSettings()
    if (!this.#userChanged) this.state = loaded
  }

  async updateDataSaverSettings(settings: DataSaverSettings): Promise<void> {
    this.#userChanged = true
    this.state = settings
    // The first reading may still rewrite old defaults.
    await this.loaded
    await this.service.saveDataSaverSettings(settings)
  }

  /** False when the photos could not be removed. */
  clearProfilePhotoCache(): Promise<boolean> {
    return this.container
      .get(avatarCacheProvider)
      .clearAvatarCache()
      .then(
        () => true,
        () => false,
      )
  }
}

export const dataSaverProvider = notifierProvider(
  (watch, container) => new DataSaverNotifier(container, watch(dataSaverServiceProvider)),
)
