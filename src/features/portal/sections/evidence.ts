import { apiClientProvider } from '@/core/api/client'
import { apiErrorText } from '@/core/api/contract'
import { serverRoot } from '@/core/media'
import { type EvidenceRef, fetchEvidence } from '@/core/portal'
import { sessionScopeProvider } from '@/core/session/scope'
import type { Container } from '@/core/state'
import { snackbarsProvider } from '@/ui/overlays'
import { pageStackProvider } from '@/ui/pages'
import { showEvidenceViewer } from '@/ui/photos'

/** Fetches and shows the photo of one record. If the page was left meanwhile, only a failure is reported. */
export async function showPortalEvidence(
  container: Container,
  { type, id }: EvidenceRef,
  title: string,
): Promise<void> {
  const pages = container.get(pageStackProvider.notifier)
  const snackbars = container.get(snackbarsProvider.notifier)
  const { signal } = container.get(sessionScopeProvider)
  const { top } = pages
  try {
    const photo = await fetchEvidence(container.get(apiClientProvider), type, id, signal)
    if (pages.top !== top) return
    if (photo) showEvidenceViewer(container, title, photo, { baseUrl: serverRoot() })
    else snackbars.show('Lampiran tidak ditemukan.')
  } catch (error) {
    if (!signal.aborted) snackbars.show(apiErrorText(error))
  }
}
