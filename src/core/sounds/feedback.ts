import type { Platform } from '@/platform'
import { resolveSoundOption, type SoundKind, soundPath } from './options'
import {
  defaultSoundSettings,
  enabledField,
  isMuted,
  keyField,
  readSoundSettings,
  type SoundSettings,
  writeSoundSettings,
} from './settings'

/** In milliseconds, different enough to be told apart in the hand. */
const pulses = { heavy: 60, medium: 30, plain: 400 }

/**
 * Answers every scan with a pulse and a tone. A desk never waits for them and never sees them fail, because the next
 * card is already at the reader.
 */
export class ScanFeedbackService {
  #settings = defaultSoundSettings
  #firstLoad: Promise<SoundSettings> | null = null

  constructor(private readonly device: Pick<Platform, 'sound' | 'vibration' | 'preferences'>) {}

  get settings(): SoundSettings {
    return this.#settings
  }

  /** The attendance is recorded, on time or late. */
  playSuccessFeedback(): void {
    this.#answer('success', pulses.heavy)
  }

  /** The attendance is recorded, but there is a warning to read: a pulse without a tone. */
  playWarningHaptic(): void {
    this.device.vibration.vibrate(pulses.heavy)
  }

  /** Unknown card or face, wrong password and other failures. */
  playErrorFeedback(): void {
    this.#answer('error', pulses.plain)
  }

  /** The attendance is not open yet, or over. */
  playWindowFeedback(): void {
    this.#answer('error', pulses.medium)
  }

  playAlreadyScannedFeedback(): void {
    this.#answer('already_scanned', pulses.medium)
  }

  /** News from the school. The sound settings belong to the scan desks and don't apply. */
  playNotificationSound(): void {
    this.device.vibration.vibrate(pulses.heavy)
    this.device.sound.play(soundPath('notification'), { voice: 'notification' })
  }

  /** Makes the first tone of a desk as quick as the following ones. */
  async prepare(): Promise<void> {
    const settings = await this.ready()
    const kinds: SoundKind[] = ['success', 'error', 'already_scanned']
    const options = kinds.map(kind => resolveSoundOption(kind, settings[keyField(kind)]))
    this.device.sound.prepare(...options.map(each => each.assetPath))
  }

  /** Each tone cuts off the one before, so that quick scans never queue. */
  playSoundAsset(assetPath: string, volume: number): void {
    this.device.sound.play(assetPath, {
      voice: 'scan',
      volume: Math.min(1, Math.max(0, volume)),
      ended: failure => failure && console.debug(`Error playing sound ${assetPath}: ${failure}`),
    })
  }

  /** The stored settings, read once: a desk that was muted yesterday must not be loud today. */
  ready(): Promise<SoundSettings> {
    this.#firstLoad ??= this.loadSoundSettings()
    return this.#firstLoad.then(() => this.#settings)
  }

  async loadSoundSettings(): Promise<SoundSettings> {
    const before = this.#settings
    try {
      const stored = await readSoundSettings(this.device.preferences)
      // Settings that were saved while this was reading are newer.
      if (this.#settings === before) this.#settings = stored
    } catch (error) {
      console.debug(`Error loading sound settings: ${error}`)
    }
    return this.#settings
  }

  /** The next scan uses the settings at once, even if they cannot be stored. */
  async saveSoundSettings(settings: SoundSettings): Promise<void> {
    this.#settings = settings
    try {
      await writeSoundSettings(this.device.preferences, settings)
    } catch (error) {
      console.debug(`Error saving sound settings: ${error}`)
    }
  }

  async resetSoundSettings(): Promise<SoundSettings> {
    await this.saveSoundSettings(defaultSoundSettings)
    return defaultSoundSettings
  }

  #answer(kind: SoundKind, pulse: number): void {
    this.device.vibration.vibrate(pulse)
    this.ready().then(settings => {
      if (!settings[enabledField(kind)] || isMuted(settings)) return
      const option = resolveSoundOption(kind, settings[keyField(kind)])
      this.playSoundAsset(option.assetPath, settings.masterVolume)
    })
  }
}
