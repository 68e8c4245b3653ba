import type { Container } from '@/core/state'
import { openPage } from '../open-page'
import { overlaysProvider } from '../overlays'
import { pageStackProvider, readLocation, routeTableProvider } from '../pages'

/**
 * Puts the page that a notification is about on top of what is open. False when this person may not see it: then
 * everything stays as it is.
 */
export function openNotifiedPage(container: Container, location: string): boolean {
  const { path } = readLocation(location)
  const routes = container.get(routeTableProvider)
  if (!routes.allows(path)) return false
  // A sheet would cover the page.
  if (routes.has(path)) container.get(overlaysProvider.notifier).closeAll()
  const isThere = container.get(pageStackProvider.notifier).top?.location === location
  if (!isThere) void openPage(container, location, 'Halaman ini')
  return true
}
