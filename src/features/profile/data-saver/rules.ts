import { type DataSaverSettings, defaultDataSaverSettings } from '@/core/data-saver'

export const presets = {
  accurate: defaultDataSaverSettings,
  thriftiest: {
    offlineFirstFace: true,
    allowOnlineFallback: false,
    allowMultiRemoteFallback: false,
    uploadAuditSnapshot: false,
    loadAvatarsOnScan: false,
    masterSyncMinutes: 60,
  },
} satisfies Record<string, DataSaverSettings>

interface Mode {
  readonly title: string
  /** None is the brand colour. */
  readonly colour?: string
}

/** Sums up the switches in one mode. The interval of the synchronisation does not matter for it. */
export function modeOf(settings: DataSaverSettings): Mode {
  const { offlineFirstFace, allowOnlineFallback, allowMultiRemoteFallback } = settings
  if (!offlineFirstFace) return { title: 'Prioritas InsightFace 512-d (Standar Akurat)' }
  const spends =
    allowOnlineFallback ||
    allowMultiRemoteFallback ||
    settings.uploadAuditSnapshot ||
    settings.loadAvatarsOnScan
  return spends
    ? { title: 'Hemat Seimbang (Offline-First + Fallback)', colour: '#F57C00' }
    : { title: 'Ultra Hemat (0 KB saat Scan)', colour: '#00796B' }
}
