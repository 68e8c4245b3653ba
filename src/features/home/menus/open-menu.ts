import { type DashboardState, dashboardProvider } from '@/core/dashboard'
import { menuRoutes, readingRoutes } from '@/core/menus/menu-routes'
import type { Container } from '@/core/state'
import { openPage } from '@/ui/open-page'
import { routeTableProvider } from '@/ui/pages'
import { showAllShiftsSheet } from '../guard/AllShiftsSheet'
import { showPatrolPostsSheet } from '../guard/PatrolPostsSheet'

const dutySheets: Readonly<Record<string, (container: Container, state: DashboardState) => void>> = {
  jadwal_satpam: showAllShiftsSheet,
  pos_patroli: showPatrolPostsSheet,
}

/** What a tap on a tile does. `openPortal` is there for those who have the portal beside their home screen. */
export async function openMenu(
  container: Container,
  key: string,
  title: string,
  openPortal: (() => void) | null,
): Promise<void> {
  const showDuty = Object.hasOwn(dutySheets, key) && dutySheets[key]
  if (showDuty) {
    // Right after the start the tiles are there before the duty is.
    await container.get(dashboardProvider.notifier).menusLoaded
    showDuty(container, container.get(dashboardProvider))
    return
  }
  if (key === 'portal_santri' && openPortal) {
    openPortal()
    return
  }
  void openPage(container, locationOf(container, key), title)
}

function locationOf(container: Container, key: string): string | null {
  const location = (Object.hasOwn(menuRoutes, key) && menuRoutes[key]) || null
  const toRead = location && readingRoutes[location]
  return toRead && !container.get(routeTableProvider).allows(location) ? toRead : location
}
