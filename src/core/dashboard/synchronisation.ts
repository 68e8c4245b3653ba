import { pendingModulesText, syncErrorText, syncIncompleteText } from '@/core/sync/manual'
import type { SyncService } from '@/core/sync/service'
import type { DashboardState } from './state'

type SyncNews = Partial<
  Pick<DashboardState, 'isSyncing' | 'syncProgress' | 'lastSyncAt' | 'syncError' | 'syncStatusMessage'>
>

export function mirrored({ state }: SyncService) {
  return { isSyncing: state.isSyncing, syncProgress: state.progress, lastSyncAt: state.lastFullSyncAt }
}

/** Shown when neither the school nor the device gives a reason for the failure. */
const texts = {
  syncNow: { incomplete: syncIncompleteText, failed: 'Koneksi gagal atau server tidak merespon.' },
  resyncFromScratch: { incomplete: null, failed: 'Koneksi gagal atau Server mati.' },
} as const

/** Runs a synchronisation that a person has asked for, and tells how it goes. Never fails. */
export async function syncByHand(
  sync: SyncService,
  wish: keyof typeof texts,
  tell: (news: SyncNews) => void,
): Promise<boolean> {
  const { incomplete, failed } = texts[wish]
  tell({ isSyncing: true, syncProgress: 0, syncError: null, syncStatusMessage: null })
  const { lastFullSyncAt } = sync.state
  try {
    const isDone = await sync[wish]()
    // A run that only left records unsent has not failed: the home screen shows how many wait.
    const hasSucceeded = isDone || sync.state.lastFullSyncAt !== lastFullSyncAt
    const syncStatusMessage = hasSucceeded ? pendingModulesText(sync.state.pendingModules) : null
    tell({ ...mirrored(sync), syncError: hasSucceeded ? null : incomplete, syncStatusMessage })
    return isDone
  } catch (error) {
    tell({ ...mirrored(sync), syncError: syncErrorText(error, failed) })
    return false
  }
}
