import type { Platform } from '@/platform'

/**
 * The application's own files are kept by its service worker, so that it opens without a network. A newer
 * version is fetched quietly and waits.
 */
export function installWorker(): void {
  if (!import.meta.env.PROD || !navigator.serviceWorker) return
  navigator.serviceWorker.controller?.postMessage({ type: 'PAGE_STARTED' })
  navigator.serviceWorker
    .register('/worker.js', { type: 'module' })
    .catch(error => console.warn('⚠️ [Worker]', error))
  // Records that wait for upload must not be cleared away when the device runs short of space.
  void navigator.storage?.persist?.()
}

/** In the first moments of a page nobody has written anything that loading it anew would lose. */
const FIRST_MOMENTS_MS = 2_000

/** Starts a newer version that is ready. Call it only where a page that loads anew loses nothing. */
export async function startWaitingVersion(platform: Platform): Promise<boolean> {
  const registration = await navigator.serviceWorker?.getRegistration()
  if (!registration?.waiting) return false
  await platform.appInfo.startUpdate(AbortSignal.timeout(FIRST_MOMENTS_MS))
  return true
}
