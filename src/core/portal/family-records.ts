import { connectivityServiceProvider } from '@/core/api/connectivity'
import { SchoolRecords } from '@/core/api/school-records'
import { provider } from '@/core/state'
import { syncServiceProvider } from '@/core/sync/service'

/** On a line that has fallen silent, people want to hear of it. */
export const FAMILY_PATIENCE_MS = 25_000

const lastSyncProvider = provider(watch => watch(syncServiceProvider).lastFullSyncAt)

/** What could not be loaded is asked for again when the network returns, and when a synchronisation has succeeded. */
export class FamilyRecords<T> extends SchoolRecords<T> {
  protected override start(watching: AbortSignal): void {
    super.start(watching)
    const tryAgain = () => void (this.state.failure && this.reload())
    this.container
      .get(connectivityServiceProvider)
      .watchOnline(isOnline => void (isOnline && tryAgain()), watching)
    watching.addEventListener('abort', this.container.sub(lastSyncProvider, tryAgain))
  }
}
