import type { Tabs } from '@/platform/tabs'

/**
 * Changes one student's face at the school, one request at a time across all tabs and the service worker: if a
 * deletion overtook a slow upload, the face would stay there. `change` must send what the device holds when it runs.
 * With `ifFree`, gives undefined at once while another change is under way.
 */
export const changeFaceAtSchool = <T>(
  tabs: Tabs,
  serverId: string,
  change: () => Promise<T>,
  options?: { readonly ifFree?: boolean },
): Promise<T | undefined> => tabs.withLock(`face ${serverId}`, change, options)
