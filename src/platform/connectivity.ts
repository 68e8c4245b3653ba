import { Listeners } from './listeners'

export type Transport = 'mobile' | 'wifi' | 'ethernet' | 'other'

export interface NetworkState {
  transports(): Promise<Transport[]>
  watch(changed: (transports: Transport[]) => void, signal: AbortSignal): void
}

interface NetworkInformation extends EventTarget {
  readonly type?: string
}

/** A browser that is online without saying how counts as Wi-Fi: "other" alone would mean no connection. */
function transportsOf(isOnline: boolean, type = 'unknown'): Transport[] {
  if (!isOnline || type === 'none') return []
  if (type === 'cellular' || type === 'wimax') return ['mobile']
  if (type === 'ethernet') return ['ethernet']
  return type === 'bluetooth' ? ['other'] : ['wifi']
}

export function browserNetwork(): NetworkState {
  const connection = (navigator as { connection?: NetworkInformation }).connection
  const now = () => transportsOf(navigator.onLine, connection?.type)
  return {
    transports: async () => now(),
    watch(changed, signal) {
      let last = now().join()
      // The connection also reports changes of speed, which concern nobody here.
      const check = () => {
        const transports = now()
        if (transports.join() === last) return
        last = transports.join()
        changed(transports)
      }
      globalThis.addEventListener('online', check, { signal })
      globalThis.addEventListener('offline', check, { signal })
      connection?.addEventListener('change', check, { signal })
    },
  }
}

export function scriptedNetwork(...initial: Transport[]) {
  const listeners = new Listeners<[transports: Transport[]]>()
  let transports: Transport[] = initial.length > 0 ? initial : ['wifi']
  const switchTo = (...next: Transport[]) => {
    transports = next
    listeners.tell(next)
  }
  return {
    switchTo,
    goOffline: () => switchTo(),
    goOnline: () => switchTo('wifi'),
    transports: async () => transports,
    watch: (changed: (transports: Transport[]) => void, signal: AbortSignal) =>
      listeners.add(changed, signal),
  }
}
