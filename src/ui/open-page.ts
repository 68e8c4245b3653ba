import { dashboardProvider } from '@/core/dashboard'
import { readingRoutes } from '@/core/menus/menu-routes'
import type { Container } from '@/core/state'
import { snackbarsProvider } from './overlays'
import { pageStackProvider, readLocation, routeTableProvider } from './pages'
import { usePart, useWatch } from './state'

/**
 * Puts a page on top and completes when it is left; says so when this version does not have the page yet.
 * `title` names it for the person.
 */
export async function openPage(container: Container, location: string | null, title: string): Promise<void> {
  if (location && container.get(routeTableProvider).has(readLocation(location).path)) {
    await container.get(pageStackProvider.notifier).push(location)
  } else container.get(snackbarsProvider.notifier).show(`${title} dalam tahap pengembangan.`)
}

/** The location itself, or where this person reads what others record there. */
export function locationFor(container: Container, location: string): string {
  const { path } = readLocation(location)
  const toRead = readingRoutes[path]
  return toRead && !container.get(routeTableProvider).allows(path) ? toRead : location
}

/**
 * Tells for each location whether this person may open it. What leads to a refusal is not offered: it would also
 * close what is open.
 */
export function useMayOpen(): (location: string) => boolean {
  // The menus decide, and they come after the first picture.
  usePart(dashboardProvider, state => state.menuConfigs)
  const table = useWatch(routeTableProvider)
  return location => table.allows(readLocation(location).path)
}
