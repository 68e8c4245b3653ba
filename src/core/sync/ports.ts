import { provider } from '@/core/state'
import type { SyncPorts } from './contract'

/** Silent and without faces, as in a service worker; start-up puts the page's own in their place. */
export const syncPortsProvider = provider<SyncPorts>(() => ({
  playNotificationSound: async () => {},
  clearFaceTemplates: () => {},
}))
