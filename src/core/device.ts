import { browserPlatform, type Platform } from '@/platform'
import { provider } from './state'

/** The one place that chooses what the device can do; tests put a scripted one here. */
export const platformProvider = provider<Platform>(() => browserPlatform())
