import type { Tabs } from '@/platform/tabs'

/**
 * Changes one student's face at the school: one request after the other, from all tabs and the service worker, because a
 * deletion that overtook a slow upload would leave the face there. `change` sends what the device holds by then. With
 * `ifFree` it gives undefined at once while another one is under way.
 */
export const changeFaceAtSchool = <T>(
  tabs: Tabs,
  serverId: string,
  change: () => Promise<T>,
  options?: { readonly ifFree?: boolean },
): Promise<T | undefined> => tabs.withLock(`face ${serverId}`, change, options)
