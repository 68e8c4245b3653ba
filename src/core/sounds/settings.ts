import type { KeptKey, Preferences, PreferenceValue } from '@/platform/preferences'
import type { SoundKind } from './options'

export interface SoundSettings {
  /** 0 to 1; a stored value may lie outside. */
  readonly masterVolume: number
  readonly successEnabled: boolean
  readonly successKey: string
  readonly errorEnabled: boolean
  readonly errorKey: string
  readonly alreadyScannedEnabled: boolean
  readonly alreadyScannedKey: string
}

export const defaultSoundSettings: SoundSettings = {
  masterVolume: 0.8,
  successEnabled: true,
  successKey: 'chime_celesta',
  errorEnabled: true,
  errorKey: 'error',
  alreadyScannedEnabled: true,
  alreadyScannedKey: 'notification',
}

const preferenceKeys: Readonly<Record<keyof SoundSettings, KeptKey>> = {
  masterVolume: 'absensi_sound_master_volume',
  successEnabled: 'absensi_sound_success_enabled',
  successKey: 'absensi_sound_success_key',
  errorEnabled: 'absensi_sound_error_enabled',
  errorKey: 'absensi_sound_error_key',
  alreadyScannedEnabled: 'absensi_sound_already_scanned_enabled',
  alreadyScannedKey: 'absensi_sound_already_scanned_key',
}
const fields = Object.keys(preferenceKeys) as (keyof SoundSettings)[]

const prefixes = { success: 'success', error: 'error', already_scanned: 'alreadyScanned' } as const

export const enabledField = (kind: SoundKind) => `${prefixes[kind]}Enabled` as const
export const keyField = (kind: SoundKind) => `${prefixes[kind]}Key` as const

/** 0.001 and less is mute. */
export const isMuted = (settings: SoundSettings) => !(settings.masterVolume > 0.001)

/** Rejects when one of the entries holds a value of another type. */
export async function readSoundSettings(preferences: Preferences): Promise<SoundSettings> {
  const stored = new Set(await preferences.keys())
  const entries = fields.map(async field => {
    const key = preferenceKeys[field]
    if (!stored.has(key)) return [field, defaultSoundSettings[field]]
    const value = await readLike(preferences, key, defaultSoundSettings[field])
    if (value === null) throw new TypeError(`${key} holds a value of another type`)
    return [field, value]
  })
  return Object.fromEntries(await Promise.all(entries))
}

function readLike(preferences: Preferences, key: string, example: PreferenceValue) {
  if (typeof example === 'number') return preferences.number(key)
  return typeof example === 'boolean' ? preferences.flag(key) : preferences.text(key)
}

export function writeSoundSettings(preferences: Preferences, settings: SoundSettings): Promise<void> {
  return preferences.setAll(Object.fromEntries(fields.map(field => [preferenceKeys[field], settings[field]])))
}
