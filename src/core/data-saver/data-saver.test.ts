import { expect, test, vi } from 'vitest'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import type { PreferenceValue } from '@/platform/preferences'
import { scriptedPlatform, scriptedPreferences } from '@/platform/scripted'
import {
  DataSaverService,
  dataSaverProvider,
  dataSaverServiceProvider,
  defaultDataSaverSettings,
  syncIntervalOf,
} from '.'

function device(stored: Record<string, PreferenceValue>) {
  const platform = scriptedPlatform({ preferences: scriptedPreferences(stored) })
  const container = createContainer(platformProvider.overrideWith(() => platform))
  return {
    container,
    entries: platform.preferences.entries,
    service: container.get(dataSaverServiceProvider),
  }
}
const oldDefaults = {
  data_saver_offline_first_face: true,
  data_saver_allow_online_fallback: false,
  data_saver_allow_multi_remote_fallback: true,
}

test.each([
  ['a new device', {}, {}, true],
  ['the old defaults', oldDefaults, {}, true],
  [
    'a choice of the old version',
    { ...oldDefaults, data_saver_allow_multi_remote_fallback: false },
    { offlineFirstFace: true, allowOnlineFallback: false, allowMultiRemoteFallback: false },
    undefined,
  ],
  [
    'the same choice, saved by this version',
    { ...oldDefaults, data_saver_settings_v2_migrated: true, data_saver_master_sync_minutes: 45 },
    { offlineFirstFace: true, allowOnlineFallback: false },
    true,
  ],
])('%s', async (_what, stored, expected, migrated) => {
  const { service, entries } = device(stored)
  const settings = { ...defaultDataSaverSettings, ...expected }
  expect(await service.loadDataSaverSettings()).toEqual(settings)
  expect(await service.loadDataSaverSettings()).toEqual(settings)
  expect(entries.get('data_saver_settings_v2_migrated')).toBe(migrated)
})

test('a change made before the stored settings were read wins, also over their migration', async () => {
  const { container, service } = device(oldDefaults)
  const chosen = { ...defaultDataSaverSettings, offlineFirstFace: true, masterSyncMinutes: 60 }
  await container.get(dataSaverProvider.notifier).updateDataSaverSettings(chosen)
  expect(container.get(dataSaverProvider)).toEqual(chosen)
  expect(await service.loadDataSaverSettings()).toEqual(chosen)
  expect(syncIntervalOf(chosen)).toBe(3_600_000)
})

test('when the settings cannot be read, the last ones stay in force', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const preferences = scriptedPreferences({ data_saver_load_avatars_on_scan: false })
  const service = new DataSaverService(preferences)
  const last = await service.loadDataSaverSettings()
  preferences.flag = () => Promise.reject(new Error('locked'))
  expect(last.loadAvatarsOnScan).toBe(false)
  expect(await service.loadDataSaverSettings()).toBe(last)
})
