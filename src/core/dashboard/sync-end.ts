import type { Container } from '@/core/state'
import { dashboardProvider } from './notifier'

/** Tells of each synchronisation that ends, whoever has started it, with the reason if it failed. Returns its end. */
export function watchSyncEnd(container: Container, ended: (error: string | null) => void): () => void {
  let wasSyncing = container.get(dashboardProvider).isSyncing
  return container.sub(dashboardProvider, () => {
    const { isSyncing, syncError } = container.get(dashboardProvider)
    const hasEnded = wasSyncing && !isSyncing
    wasSyncing = isSyncing
    if (hasEnded) ended(syncError)
  })
}
