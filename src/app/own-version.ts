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

/** Lets the page load its files first: while the old worker is busy, the new one may wait for half a minute. */
const QUIET_AFTER_MS = 700
const FIRST_MOMENTS_MS = 3_000

/**
 * Starts a newer version that is ready, or that another tab has started. Call it only where a page that loads anew
 * loses nothing.
 */
export async function startNewerVersion(platform: Platform): Promise<void> {
  const inUse = untilTouched()
  await new Promise(resolve => setTimeout(resolve, QUIET_AFTER_MS))
  if (!inUse.aborted) await platform.appInfo.startUpdate(inUse)
}

/** Aborts when somebody begins to use the page, or may have begun to read it. */
function untilTouched(): AbortSignal {
  const touched = new AbortController()
  for (const touch of ['pointerdown', 'keydown']) {
    window.addEventListener(touch, () => touched.abort(), { capture: true, signal: touched.signal })
  }
  return AbortSignal.any([touched.signal, AbortSignal.timeout(FIRST_MOMENTS_MS)])
}
