import { connectivityServiceProvider } from '@/core/api/connectivity'
import { localDataServiceProvider } from '@/core/database'
import { platformProvider } from '@/core/device'
import { readAuthToken } from '@/core/session/store'
import { followStoredSession } from '@/core/session/worker-session'
import { type Container, createContainer } from '@/core/state'
import { offerUploadToPage } from './handover'
import { isGlobalSyncLocked } from './lock'
import { log } from './log'
import { syncServiceProvider } from './service'

let earlier: Promise<unknown> = Promise.resolve()

/**
 * What the service worker does when the browser wakes it. "once" only sends what waits, unless a visible page does so;
 * "periodic" also fetches what is new. Rejects when the browser should try again later.
 */
export function runBackgroundSync(
  kind: 'once' | 'periodic',
  container: Container = createContainer(),
): Promise<void> {
  // Both kinds may come together. They run one after the other, because the second would mistake the first one's lock
  // for that of an open page, and leave the work to it.
  const run = earlier.then(() => answerAlarm(kind, container))
  earlier = run.catch(() => {})
  return run
}

async function answerAlarm(kind: 'once' | 'periodic', container: Container): Promise<void> {
  log(`🔄 [BackgroundSync] Memulai background ${kind} sync...`)
  try {
    const isDone = await syncInBackground(kind, container)
    if (!isDone) throw new Error('Records still wait')
  } catch (error) {
    log(`❌ [BackgroundSync] Background sync worker error: ${error}`)
    throw error
  } finally {
    container.dispose()
  }
}

async function syncInBackground(kind: 'once' | 'periodic', container: Container): Promise<boolean> {
  const platform = container.get(platformProvider)
  const db = container.get(localDataServiceProvider)
  await db.openLocalDatabase()
  const user = await followStoredSession(container)
  if (!user || !(await readAuthToken(platform.secrets))) {
    log('ℹ️ [BackgroundSync] Tidak ada sesi login aktif. Background sync dilewati.')
    return true
  }
  if (kind === 'once' && (await offerUploadToPage(platform.tabs))) return true
  if (!(await container.get(connectivityServiceProvider).hasRealInternet())) {
    log('ℹ️ [BackgroundSync] Tidak ada koneksi internet nyata. Background sync ditunda.')
    return false
  }
  if (await isGlobalSyncLocked(platform)) {
    log('ℹ️ [BackgroundSync] Foreground app sedang melakukan sync. Background sync dilewati.')
    // The browser repeats the periodic task anyway, but "once" only after a failure. The page that syncs now may be
    // closed before it has finished.
    return kind === 'periodic'
  }

  const sync = container.get(syncServiceProvider.notifier)
  sync.setCurrentRole(user.role)
  const isDone =
    kind === 'periodic'
      ? await sync.syncAll({ force: true })
      : (await sync.uploadPendingOnly()) && (await db.countUnsyncedRecords()) === 0
  log(`✅ [BackgroundSync] Background sync selesai dengan hasil: ${isDone}`)
  return isDone
}
