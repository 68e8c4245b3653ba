import { platformProvider } from '@/core/device'
import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'
import type { Preferences } from '@/platform/preferences'
import {
  defaultNotificationSettings,
  type NotificationCategory,
  type NotificationSettings,
  readNotificationSettings,
  writeNotificationSettings,
  writtenWithEverySave,
} from './settings'

/** The switches in force. Each change counts from the next notification on, in every tab. */
export class NotificationSettingsNotifier extends Notifier<NotificationSettings> {
  #saving = 0
  readonly #reading = new Latest()
  /** Settles when the stored switches are in force: what was muted yesterday must not show today. */
  readonly ready: Promise<void>

  constructor(
    container: Container,
    private readonly preferences: Preferences,
  ) {
    super(container, defaultNotificationSettings)
    this.ready = this.loadNotificationSettings()
    preferences.watch(writtenWithEverySave, () => void this.loadNotificationSettings(), container.disposed)
  }

  setShowInStatusBar(enabled: boolean): Promise<void> {
    return this.#change({ showInStatusBar: enabled })
  }

  setShowOnLockScreen(enabled: boolean): Promise<void> {
    return this.#change({ showOnLockScreen: enabled })
  }

  setCategoryEnabled(category: NotificationCategory, enabled: boolean): Promise<void> {
    return this.#change({ [category]: enabled })
  }

  resetToDefaults(): Promise<void> {
    return this.#change(defaultNotificationSettings)
  }

  async loadNotificationSettings(): Promise<void> {
    const turn = this.#reading.next()
    try {
      const stored = await readNotificationSettings(this.preferences)
      // What is being saved is newer, and is read again once it is stored.
      if (turn.isCurrent && !this.#saving) this.state = stored
    } catch (error) {
      console.warn(`Error loading notification settings: ${error}`)
    }
  }

  async #change(change: Partial<NotificationSettings>): Promise<void> {
    // On top of the defaults, a change would overwrite the switches that are still being read.
    await this.ready
    this.patch(change)
    this.#saving++
    try {
      await writeNotificationSettings(this.preferences, this.state)
    } catch (error) {
      console.warn(`Error saving notification settings: ${error}`)
    } finally {
      this.#saving--
    }
  }
}

export const notificationSettingsProvider = notifierProvider(
  (watch, container) => new NotificationSettingsNotifier(container, watch(platformProvider).preferences),
)
