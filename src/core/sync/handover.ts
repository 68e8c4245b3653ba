import type { Platform } from '@/platform'
import type { Tabs } from '@/platform/tabs'

const OFFERED = 'sync-upload-offered'
const TAKEN = 'sync-upload-taken'
/** How long a page may take to answer: on a cheap phone it may be busy drawing. */
const PATIENCE_MS = 1_000

/** For the service worker. True when a visible page does the upload itself. */
export function offerUploadToPage(tabs: Tabs): Promise<boolean> {
  const asking = new AbortController()
  const answer = new Promise<boolean>(resolve => {
    tabs.listen(TAKEN, () => resolve(true), asking.signal)
    setTimeout(() => resolve(false), PATIENCE_MS)
  })
  tabs.tell(OFFERED, null)
  return answer.finally(() => asking.abort())
}

export function takeOfferedUploads(
  { tabs, lifecycle }: Platform,
  upload: () => Promise<unknown>,
  signal: AbortSignal,
): void {
  const take = () => {
    if (lifecycle.current !== 'resumed') return
    tabs.tell(TAKEN, null)
    void upload().catch(() => {})
  }
  tabs.listen(OFFERED, take, signal)
}
