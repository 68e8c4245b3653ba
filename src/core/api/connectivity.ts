import { platformProvider } from '@/core/device'
import { provider } from '@/core/state'
import type { NetworkState, Transport } from '@/platform/connectivity'
import { builtInBaseUrl, requestUrl } from './address'

const CONFIRMED_FOR_MS = 20_000
const PROBE_MS = 3_000

/** Tells whether the device is attached to a network, and whether that network reaches the school. */
export class ConnectivityService {
  lastInternetConfirmedAt: Date | null = null
  probeInFlight: Promise<boolean> | null = null

  constructor(private readonly network: NetworkState) {}

  async hasConnection(): Promise<boolean> {
    return this.#noted(isConnected(await this.network.transports()))
  }

  /** Hears each change of the device's networks. */
  watchOnline(heard: (online: boolean) => void, signal: AbortSignal): void {
    this.network.watch(transports => heard(this.#noted(isConnected(transports))), signal)
  }

  async hasRealInternet(): Promise<boolean> {
    if (!(await this.hasConnection())) return false
    const confirmed = this.lastInternetConfirmedAt?.getTime() ?? Number.NEGATIVE_INFINITY
    if (Date.now() - confirmed < CONFIRMED_FOR_MS) return true
    this.probeInFlight ??= this.probeInternet().finally(() => {
      this.probeInFlight = null
    })
    return this.probeInFlight
  }

  /** Three small requests race, because a bad network loses single ones. */
  async probeInternet(): Promise<boolean> {
    const reached = await firstTrue([1, 2, 3].map(attempt => this.#probe(attempt)))
    this.lastInternetConfirmedAt = reached ? new Date() : null
    return reached
  }

  markInternetConfirmed(): void {
    this.lastInternetConfirmedAt = new Date()
  }

  clearInternetConfirmed(): void {
    this.lastInternetConfirmedAt = null
  }

  /** Any answer counts, whatever its status. */
  async #probe(attempt: number): Promise<boolean> {
    await fetch(requestUrl(builtInBaseUrl, '', { probe: attempt }), {
      method: 'HEAD',
      mode: 'no-cors',
      cache: 'no-store',
      credentials: 'omit',
      signal: AbortSignal.timeout(PROBE_MS),
    })
    return true
  }

  #noted(connected: boolean): boolean {
    if (!connected) this.clearInternetConfirmed()
    return connected
  }
}

export const connectivityServiceProvider = provider(
  watch => new ConnectivityService(watch(platformProvider).network),
)

const isConnected = (transports: Transport[]) =>
  transports.some(transport => transport === 'mobile' || transport === 'wifi' || transport === 'ethernet')

/** Becomes true as soon as one of them is true, and false when all have ended otherwise. */
export async function firstTrue(pending: readonly Promise<boolean>[]): Promise<boolean> {
  const trues = pending.map(async each => {
    if (!(await each)) throw new Error('not this one')
    return true
  })
  return Promise.any(trues).catch(() => false)
}
