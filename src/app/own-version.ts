/** The application's own files are kept by its service worker, so that it opens without a network. */
export function installWorker(): void {
  if (!import.meta.env.PROD || !navigator.serviceWorker) return
  navigator.serviceWorker.register('/worker.js', { type: 'module' }).catch(error => console.warn('⚠️ [Worker]', error))
  // Records that wait for upload must not be cleared away when the device runs short of space.
  void navigator.storage?.persist?.()
}
