import type { KeptKey, Preferences } from '@/platform/preferences'
import { type DataSaverSettings, defaultDataSaverSettings } from './settings'

const MIGRATED: KeptKey = 'data_saver_settings_v2_migrated'

const keys: Record<keyof DataSaverSettings, KeptKey> = {
  offlineFirstFace: 'data_saver_offline_first_face',
  allowOnlineFallback: 'data_saver_allow_online_fallback',
  allowMultiRemoteFallback: 'data_saver_allow_multi_remote_fallback',
  uploadAuditSnapshot: 'data_saver_upload_audit_snapshot',
  loadAvatarsOnScan: 'data_saver_load_avatars_on_scan',
  masterSyncMinutes: 'data_saver_master_sync_minutes',
}

export class DataSaverService {
  /** The settings as they were last read or saved. */
  cachedDataSaverSettings = defaultDataSaverSettings

  constructor(private readonly preferences: Preferences) {}

  /** Never fails: what was last read serves when the device cannot tell. */
  async loadDataSaverSettings(): Promise<DataSaverSettings> {
    try {
      this.cachedDataSaverSettings = await this.#migrated(await this.#read())
    } catch (error) {
      console.error('[data saver]', error)
    }
    return this.cachedDataSaverSettings
  }

  async saveDataSaverSettings(settings: DataSaverSettings): Promise<void> {
    this.cachedDataSaverSettings = settings
    const entries = Object.entries(keys).map(([field, key]) => [
      key,
      settings[field as keyof DataSaverSettings],
    ])
    await this.preferences.setAll({ ...Object.fromEntries(entries), [MIGRATED]: true })
  }

  async #read(): Promise<DataSaverSettings> {
    const flag = async (field: Exclude<keyof DataSaverSettings, 'masterSyncMinutes'>) =>
      (await this.preferences.flag(keys[field])) ?? defaultDataSaverSettings[field]
    const minutes = await this.preferences.number(keys.masterSyncMinutes)
    return {
      offlineFirstFace: await flag('offlineFirstFace'),
      allowOnlineFallback: await flag('allowOnlineFallback'),
      allowMultiRemoteFallback: await flag('allowMultiRemoteFallback'),
      uploadAuditSnapshot: await flag('uploadAuditSnapshot'),
      loadAvatarsOnScan: await flag('loadAvatarsOnScan'),
      masterSyncMinutes: minutes === 30 || minutes === 60 ? minutes : 15,
    }
  }

  /** Devices that still hold the first version's defaults, which nobody chose, get today's. */
  async #migrated(stored: DataSaverSettings): Promise<DataSaverSettings> {
    if (await this.preferences.flag(MIGRATED)) return stored
    if ((await this.preferences.flag(keys.offlineFirstFace)) === null) {
      await this.preferences.set(MIGRATED, true)
      return stored
    }
    const { offlineFirstFace, allowOnlineFallback, allowMultiRemoteFallback } = stored
    if (!offlineFirstFace || allowOnlineFallback || !allowMultiRemoteFallback) return stored
    await this.preferences.setAll({
      [keys.offlineFirstFace]: false,
      [keys.allowOnlineFallback]: true,
      [MIGRATED]: true,
    })
    return { ...stored, offlineFirstFace: false, allowOnlineFallback: true }
  }
}
