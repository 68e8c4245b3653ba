import type { DashboardState } from '@/core/dashboard'
import { formatWib, formatYmd } from '@/core/time'

type SyncState = Pick<
  DashboardState,
  'isSyncing' | 'syncProgress' | 'syncError' | 'syncStatusMessage' | 'pendingCount' | 'lastSyncAt'
>

export interface SyncNews {
  readonly kind: 'running' | 'failed' | 'waiting' | 'incomplete' | 'done'
  readonly text: string
  /** The button that starts a sync. */
  readonly action?: 'Coba Lagi' | 'Sync Sekarang'
}

/** The one thing about synchronisation that matters most now. */
export function syncNewsOf(state: SyncState, now = new Date()): SyncNews | null {
  const { isSyncing, syncProgress, syncError, syncStatusMessage, pendingCount, lastSyncAt } = state
  if (isSyncing) return { kind: 'running', text: `Menyinkronkan data (${syncProgress}%)...` }
  if (syncError) return { kind: 'failed', text: syncError, action: 'Coba Lagi' }
  if (pendingCount > 0)
    return { kind: 'waiting', text: `${pendingCount} data offline belum tersinkron`, action: 'Sync Sekarang' }
  if (syncStatusMessage) return { kind: 'incomplete', text: syncStatusMessage, action: 'Coba Lagi' }
  if (!lastSyncAt) return null
  const isToday = formatYmd(lastSyncAt) === formatYmd(now)
  const day = isToday ? '' : `${formatWib(lastSyncAt, 'd MMM yyyy')} `
  return { kind: 'done', text: `Data sinkron · Terakhir ${day}pukul ${formatWib(lastSyncAt, 'HH:mm')} WIB` }
}

/** The colour behind the device's own status bar; null leaves it to the page. */
export function statusColour(
  isOnline: boolean,
  { isSyncing, syncError, lastSyncAt }: SyncState,
): 'error' | 'brand' | null {
  if (!isOnline) return 'error'
  if (isSyncing) return 'brand'
  if (syncError) return 'error'
  return lastSyncAt ? 'brand' : null
}
