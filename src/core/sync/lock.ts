import type { Platform } from '@/platform'
import type { KeptKey } from '@/platform/preferences'

const RUN = 'sync-run'
const LOCKED: KeptKey = 'global_sync_locked'
const SINCE: KeptKey = 'global_sync_lock_time'
/** Equal to `SINCE` when the owner of the lock also holds a Web Lock, which the browser releases if the owner dies. */
const GUARDED: KeptKey = 'global_sync_lock_guarded'

export const STALE_AFTER_MS = 600_000

type Device = Pick<Platform, 'preferences' | 'tabs'>

/** Somebody other than this run holds the lock: another tab, the service worker, or a host of the application. */
export async function isGlobalSyncLocked(device: Device): Promise<boolean> {
  const { isFresh, isGuarded } = await readLock(device)
  return isFresh && (!isGuarded || (await device.tabs.isLocked(RUN)))
}

/**
 * Runs `work` alone among all tabs and the service worker. Undefined when somebody else holds the lock. With `wait` it
 * waits until another tab's run has ended.
 */
export async function withSyncLock<T>(
  device: Device,
  work: (renew: () => void) => Promise<T>,
  { wait, log }: { wait?: AbortSignal; log: (line: string) => void },
): Promise<{ result: T } | undefined> {
  return device.tabs.withLock(
    RUN,
    async () => {
      let renewedAt = 0
      const renew = async () => {
        if (Date.now() - renewedAt < 30_000) return
        renewedAt = Date.now()
        await device.preferences.setAll({ [LOCKED]: true, [SINCE]: renewedAt, [GUARDED]: renewedAt })
      }
      try {
        // A guarded lock is a leftover: its owner would still hold the Web Lock, which is ours now.
        const { isFresh, isGuarded } = await readLock(device)
        if (isFresh && !isGuarded) return undefined
        await renew()
      } catch (error) {
        log(`ℹ️ [SYNC] Global storage lock check bypassed: ${error}`)
      }
      try {
        return { result: await work(() => void renew().catch(() => {})) }
      } finally {
        await device.preferences.remove(LOCKED, SINCE, GUARDED).catch(() => {})
      }
    },
    wait ? { signal: wait } : { ifFree: true },
  )
}

/** Completes when the runs that hold the lock or wait for it now have finished. */
export async function syncLockPassed({ tabs }: Device, signal: AbortSignal): Promise<void> {
  await tabs.withLock(RUN, async () => {}, { signal })
}

async function readLock({ preferences }: Device) {
  const since = (await preferences.number(SINCE)) ?? 0
  return {
    isFresh: (await preferences.flag(LOCKED)) === true && Date.now() - since <= STALE_AFTER_MS,
    isGuarded: (await preferences.number(GUARDED)) === since,
  }
}
