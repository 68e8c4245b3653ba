import { platformProvider } from '@/core/device'
import { type Container, Notifier, notifierProvider, provider } from '@/core/state'
import { ScanFeedbackService } from './feedback'
import { resolveSoundOption, type SoundKind } from './options'
import { enabledField, isMuted, keyField, type SoundSettings } from './settings'

export const scanFeedbackServiceProvider = provider(watch => new ScanFeedbackService(watch(platformProvider)))

/** What the sound settings screen shows and changes; each change counts from the next scan on. */
export class SoundSettingsNotifier extends Notifier<SoundSettings> {
  readonly #loaded: Promise<void>

  constructor(
    container: Container,
    private readonly service: ScanFeedbackService,
  ) {
    super(container, service.settings)
    this.#loaded = service.ready().then(settings => {
      this.state = settings
    })
  }

  setMasterVolume(volume: number): Promise<void> {
    return this.#change({ masterVolume: Math.min(1, Math.max(0, volume)) })
  }

  setSoundEnabled(kind: SoundKind, enabled: boolean): Promise<void> {
    return this.#change({ [enabledField(kind)]: enabled })
  }

  setSoundKey(kind: SoundKind, id: string): Promise<void> {
    return this.#change({ [keyField(kind)]: id })
  }

  async resetSoundSettings(): Promise<void> {
    await this.#loaded
    this.state = await this.service.resetSoundSettings()
  }

  /** Also plays a tone whose kind is switched off, so that it can be judged first. */
  previewSound(kind: SoundKind, id: string): void {
    if (isMuted(this.state)) return
    this.service.playSoundAsset(resolveSoundOption(kind, id).assetPath, this.state.masterVolume)
  }

  async #change(change: Partial<SoundSettings>): Promise<void> {
    // On top of the defaults, a change would overwrite the settings that are still being read.
    await this.#loaded
    this.patch(change)
    await this.service.saveSoundSettings(this.state)
  }
}

export const soundSettingsProvider = notifierProvider(
  (watch, container) => new SoundSettingsNotifier(container, watch(scanFeedbackServiceProvider)),
)
