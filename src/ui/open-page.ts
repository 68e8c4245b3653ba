import { dashboardProvider } from '@/core/dashboard'
import { readingRoutes } from '@/core/menus/menu-routes'
import type { Container } from '@/core/state'
import { snackbarsProvider } from './overlays'
import { pageStackProvider, readLocation, routeTableProvider } from './pages'
import { usePart, useWatch } from './state'

/**
 * Opens a page and completes when it is left, or says that this version does not have the page yet. `title` names the
 * page in that message.
 */
export async function openPage(container: Container, location: string | null, title: string): Promise<void> {
  if (location && container.get(routeTableProvider).has(readLocation(location).path)) {
    await container.get(pageStackProvider.notifier).push(location)
  } else container.get(snackbarsProvider.notifier).show(`${title} dalam tahap pengembangan.`)
}

/** The location itself, or for somebody who may not record there, the page where the same records can be read. */
export function locationFor(container: Container, location: string): string {
  const { path } = readLocation(location)
  const toRead = readingRoutes[path]
  return toRead && !container.get(routeTableProvider).allows(path) ? toRead : location
}

/**
 * Tells whether this person may open a location. Do not offer a link to a forbidden one: the refusal would also close
 * the pages that are open.
 */
export function useMayOpen(): (location: string) => boolean {
  // The menus decide this, and they may arrive after the first render.
  usePart(dashboardProvider, state => state.menuConfigs)
  const table = useWatch(routeTableProvider)
  return location => table.allows(readLocation(location).path)
}
