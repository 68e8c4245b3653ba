import { provider } from '@/core/state'
import type { SyncPorts } from './contract'

/** These do nothing, because a service worker has no sounds and no faces. A page replaces them when it starts. */
export const syncPortsProvider = provider<SyncPorts>(() => ({
  playNotificationSound: async () => {},
  clearFaceTemplates: () => {},
}))
