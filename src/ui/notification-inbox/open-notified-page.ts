import type { JsonMap } from '@/core/json'
import { selectedChildProvider } from '@/core/portal'
import { authNotifierProvider } from '@/core/session/auth'
import { isStudentOrGuardian } from '@/core/session/roles'
import type { Container } from '@/core/state'
import { entriesGetLost } from '../entries'
import { locationFor, openPage } from '../open-page'
import { confirm, overlaysProvider } from '../overlays'
import { pageStackProvider, readLocation, routeTableProvider } from '../pages'

/**
 * Puts the page that a notification is about on top of what is open, and shows a guardian the child whom it names.
 * False when this person may not see the page: then everything stays as it is. `news` is the payload with "title"
 * and "body".
 */
export function openNotifiedPage(container: Container, target: string, news: JsonMap): boolean {
  const location = locationFor(container, target)
  if (!container.get(routeTableProvider).allows(readLocation(location).path)) return false
  void showPage(container, location, news)
  return true
}

async function showPage(container: Container, location: string, news: JsonMap): Promise<void> {
  // A sheet would cover the page.
  const hasPage = container.get(routeTableProvider).has(readLocation(location).path)
  if (hasPage && !(await closeOverlays(container))) return
  if (isStudentOrGuardian(container.get(authNotifierProvider).user))
    container.get(selectedChildProvider.notifier).followNews(news)
  const isThere = container.get(pageStackProvider.notifier).top?.location === location
  if (!isThere) void openPage(container, location, 'Halaman ini')
}

/** Asks first where a stray tap does not close either. False when the person stays. */
async function closeOverlays(container: Container): Promise<boolean> {
  const holdsEntries = container.get(overlaysProvider).some(({ open, dismissible }) => open && !dismissible)
  const question = {
    title: 'Buka pemberitahuan?',
    text: entriesGetLost,
    confirm: 'Buka',
    cancel: 'Batal',
  }
  if (holdsEntries && !(await confirm(container, question))) return false
  container.get(overlaysProvider.notifier).closeAll()
  return true
}
