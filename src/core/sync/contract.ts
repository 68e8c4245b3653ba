import type { ConnectivityService } from '@/core/api/connectivity'
import type { SchoolApi } from '@/core/api/contract'
import type { LocalDataService } from '@/core/database'
import type { SessionScope } from '@/core/session/scope'
import type { Platform } from '@/platform'
import type { Preferences } from '@/platform/preferences'
import type { Refusals } from './uploads/refusals'

/** What signing in and out needs of the synchronisation. */
export interface SessionSync {
  setCurrentRole(role: string): void
  loadLastSyncedAt(): Promise<void>
  resetSyncStatus(): void
  startAutoSync(): void
  stopAutoSync(): void
  /** True when nothing is left waiting; rejects when a step fails. */
  syncAll(options?: { force?: boolean }): Promise<boolean>
  registerBackgroundSync(): Promise<void>
}

export interface SyncState {
  /** A full run is under way. Uploads alone do not count, or every screen would redraw each minute. */
  readonly isSyncing: boolean
  /** Percent of the running, or last, full run. */
  readonly progress: number
  readonly lastFullSyncAt: Date | null
  /** This device has received what the school changed before this time. */
  readonly lastServerSyncTime: Date | null
  /** Modules that the last download did not receive whole. */
  readonly pendingModules: readonly string[]
  /** Modules that have never arrived for this person on this device; null before anything has. */
  readonly missing: readonly string[] | null
  /** A full run has ended since this session began. */
  readonly hasTried: boolean
}

export interface SyncSurroundings {
  readonly platform: Platform
  readonly api: SchoolApi
  readonly connectivity: ConnectivityService
  readonly db: LocalDataService
  readonly ports: SyncPorts
  /** A new one for each person and role. */
  refusals: Refusals
}

/** What the page does for the synchronisation. In a service worker these functions do nothing. */
export interface SyncPorts {
  playNotificationSound(): Promise<void>
  /** The students have changed, so what was computed from their faces must be forgotten. */
  clearFaceTemplates(): void
}

/** What one download works with. It belongs to one person in one role. */
export interface DownloadContext {
  readonly api: SchoolApi
  readonly db: LocalDataService
  readonly preferences: Preferences
  readonly scope: SessionScope
  /** Lower case. */
  readonly role: string
  /**
   * False once another person or role works with this device, also when another tab switched it. Ask before
   * each write; when it is false, write nothing more.
   */
  readonly ownedBy: () => Promise<boolean>
  readonly ports: SyncPorts
  readonly log: (line: string) => void
}

export interface DownloadOptions {
  /** Forget what was downloaded before and fetch everything. */
  readonly full: boolean
  /** The last watermark; null on a device without one. */
  readonly since: Date | null
}

export interface DownloadOutcome {
  /** The next watermark; null when the old one stays. */
  readonly watermark: Date | null
  /** Modules that the school could not deliver whole. While there are any, the watermark stays. */
  readonly pendingModules: readonly string[]
}
