import { type DashboardState, dashboardProvider } from '@/core/dashboard'
import { menuRoutes } from '@/core/menus/menu-routes'
import type { Container } from '@/core/state'
import { locationFor, openPage } from '@/ui/open-page'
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
    // Right after the start the tiles are shown before the duty has been read.
    await container.get(dashboardProvider.notifier).menusLoaded
    showDuty(container, container.get(dashboardProvider))
    return
  }
  if (key === 'portal_santri' && openPortal) {
    openPortal()
    return
  }
  const location = Object.hasOwn(menuRoutes, key) && menuRoutes[key]
  void openPage(container, location ? locationFor(container, location) : null, title)
}
