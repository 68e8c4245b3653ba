import type { Container } from '@/core/state'
import { snackbarsProvider } from './overlays'
import { pageStackProvider, readLocation, routeTableProvider } from './pages'

/**
 * Puts a page on top and completes when it is left; says so when this version does not have the page yet.
 * `title` names it for the person.
 */
export async function openPage(container: Container, location: string | null, title: string): Promise<void> {
  if (location && container.get(routeTableProvider).has(readLocation(location).path)) {
    await container.get(pageStackProvider.notifier).push(location)
  } else container.get(snackbarsProvider.notifier).show(`${title} dalam tahap pengembangan.`)
}
