import type { KeptKey, Preferences } from '@/platform/preferences'

const categories = [
  'absensi',
  'izin',
  'udzur',
  'pelanggaran',
  'patroli',
  'transaksi',
  'bukuTamu',
  'sync',
] as const

/** What an event is about. The name is also the "type" of its notification. */
export type NotificationCategory = (typeof categories)[number]

export interface NotificationSettings extends Readonly<Record<NotificationCategory, boolean>> {
  /** The master switch: without it nothing is shown or kept. */
  readonly showInStatusBar: boolean
  readonly showOnLockScreen: boolean
}

export const defaultNotificationSettings: NotificationSettings = {
  showInStatusBar: true,
  showOnLockScreen: true,
  absensi: true,
  izin: true,
  udzur: true,
  pelanggaran: true,
  patroli: true,
  transaksi: true,
  bukuTamu: true,
  sync: false,
}

const preferenceKeys: Readonly<Record<keyof NotificationSettings, KeptKey>> = {
  showInStatusBar: 'notif_setting_status_bar',
  showOnLockScreen: 'notif_setting_lock_screen',
  absensi: 'notif_setting_cat_absensi',
  izin: 'notif_setting_cat_izin',
  udzur: 'notif_setting_cat_udzur',
  pelanggaran: 'notif_setting_cat_pelanggaran',
  patroli: 'notif_setting_cat_patroli',
  transaksi: 'notif_setting_cat_transaksi',
  bukuTamu: 'notif_setting_cat_buku_tamu',
  sync: 'notif_setting_cat_sync',
}
const fields = Object.keys(preferenceKeys) as (keyof NotificationSettings)[]

/** Every save writes all keys, so this one tells of any change. */
export const writtenWithEverySave = preferenceKeys.showInStatusBar

export async function readNotificationSettings(preferences: Preferences): Promise<NotificationSettings> {
  const entries = fields.map(async field => [
    field,
    (await preferences.flag(preferenceKeys[field])) ?? defaultNotificationSettings[field],
  ])
  return Object.fromEntries(await Promise.all(entries))
}

export function writeNotificationSettings(
  preferences: Preferences,
  settings: NotificationSettings,
): Promise<void> {
  return preferences.setAll(Object.fromEntries(fields.map(field => [preferenceKeys[field], settings[field]])))
}

export function isCategoryEnabled(settings: NotificationSettings, category: NotificationCategory): boolean {
  return settings.showInStatusBar && settings[category]
}

/** A push names its category in any letter case; a type that is none cannot be muted on its own. */
export function isPushMuted(settings: NotificationSettings, type = ''): boolean {
  const category = categories.find(each => each.toLowerCase() === type.toLowerCase())
  return category ? !isCategoryEnabled(settings, category) : !settings.showInStatusBar
}
