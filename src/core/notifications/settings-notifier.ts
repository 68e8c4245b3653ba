import { platformProvider } from '@/core/device'
import { type Container, Notifier, notifierProvider } from '@/core/state'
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
    const before = this.state
    try {
      const stored = await readNotificationSettings(this.preferences)
      // What was switched while this was reading is newer.
      if (this.state === before && !this.#saving) this.state = stored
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
