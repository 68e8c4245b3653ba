import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import type { PreferenceValue } from '@/platform/preferences'
import { scriptedPlatform, scriptedPreferences } from '@/platform/scripted'
import { ScanFeedbackService } from './feedback'
import { resolveSoundOption, soundOptionsFor } from './options'
import { defaultSoundSettings } from './settings'
import { scanFeedbackServiceProvider, soundSettingsProvider } from './settings-notifier'

function desk(stored: Record<string, PreferenceValue> = {}) {
  const device = scriptedPlatform({ preferences: scriptedPreferences(stored) })
  return { device, service: new ScanFeedbackService(device) }
}

test('every tone of the catalogue has its file', () => {
  const paths = ['success', 'error', 'already_scanned'].flatMap(soundOptionsFor).map(each => each.assetPath)
  expect(new Set(paths).size).toBe(13)
  expect(paths.filter(path => !existsSync(`public/${path}`))).toEqual([])
})

test('an id that the kind does not have gives its default', () => {
  expect(resolveSoundOption('error', 'notification').id).toBe('error')
  expect(resolveSoundOption('already_scanned', 'soft_chime').title).toBe('Chime Lembut Ganda')
})

const ids = { success: 'chime_celesta', error: 'error', already: 'notification' }

test.each([
  [{}, 'success', 60, ids.success, 0.8],
  [{}, 'error', 400, ids.error, 0.8],
  [{}, 'window', 30, ids.error, 0.8],
  [{}, 'already', 30, ids.already, 0.8],
  [{ absensi_sound_success_key: 'marimba' }, 'success', 60, 'marimba', 0.8],
  [{ absensi_sound_success_key: 'gone' }, 'success', 60, ids.success, 0.8],
  [{ absensi_sound_master_volume: 1.7 }, 'error', 400, ids.error, 1],
  [{ absensi_sound_master_volume: 0.002 }, 'error', 400, ids.error, 0.002],
  [{ absensi_sound_master_volume: 0.001 }, 'error', 400, null, 0],
  [{ absensi_sound_master_volume: -0.3 }, 'error', 400, null, 0],
  [{ absensi_sound_error_enabled: false }, 'window', 30, null, 0],
  // One entry of a wrong type, and none of them is believed.
  [{ absensi_sound_error_enabled: 'no', absensi_sound_master_volume: 0 }, 'error', 400, ids.error, 0.8],
] as const)(
  'with %j stored, the first %s scan is felt for %i ms and sounds like %s at %d',
  async (...row) => {
    const [stored, outcome, pulse, id, volume] = row
    const { device, service } = desk(stored)
    const play = {
      success: () => service.playSuccessFeedback(),
      error: () => service.playErrorFeedback(),
      window: () => service.playWindowFeedback(),
      already: () => service.playAlreadyScannedFeedback(),
    }
    play[outcome]()
    await service.ready()
    expect(device.vibration.patterns).toEqual([pulse])
    expect(device.sound.played).toMatchObject(id ? [{ source: `sounds/${id}.wav`, volume }] : [])
  },
)

test('what is saved while the stored settings are still being read stays', async () => {
  const { device, service } = desk({ absensi_sound_master_volume: 0.3 })
  const reading = service.ready()
  const saving = service.saveSoundSettings({ ...defaultSoundSettings, masterVolume: 0 })
  expect((await reading).masterVolume).toBe(0)
  await saving
  expect(device.preferences.entries.get('absensi_sound_master_volume')).toBe(0)
  expect(device.preferences.entries.size).toBe(7)
})

test('a change on the settings screen keeps the stored rest, and the next scan uses it', async () => {
  const device = scriptedPlatform({
    preferences: scriptedPreferences({
      absensi_sound_success_key: 'marimba',
      absensi_sound_master_volume: 0,
    }),
  })
  const container = createContainer(platformProvider.overrideWith(() => device))
  const settings = container.get(soundSettingsProvider.notifier)
  await settings.setMasterVolume(3)
  expect(container.get(soundSettingsProvider)).toMatchObject({ masterVolume: 1, successKey: 'marimba' })

  container.get(scanFeedbackServiceProvider).playSuccessFeedback()
  await settings.setSoundEnabled('success', false)
  container.get(scanFeedbackServiceProvider).playSuccessFeedback()
  settings.previewSound('success', 'bell_ding')
  await settings.resetSoundSettings()
  expect(device.sound.played.map(each => each.source)).toEqual(['sounds/marimba.wav', 'sounds/bell_ding.wav'])
  expect(container.get(soundSettingsProvider)).toEqual(defaultSoundSettings)
})
