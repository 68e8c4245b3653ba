import type { SoundKind, SoundSettings } from '@/core/sounds'

/** What the settings say about one kind of answer. */
export function choiceOf(settings: SoundSettings, kind: SoundKind): { isEnabled: boolean; key: string } {
  const { successEnabled, successKey, errorEnabled, errorKey } = settings
  if (kind === 'success') return { isEnabled: successEnabled, key: successKey }
  if (kind === 'error') return { isEnabled: errorEnabled, key: errorKey }
  return { isEnabled: settings.alreadyScannedEnabled, key: settings.alreadyScannedKey }
}
