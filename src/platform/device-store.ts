import Dexie, { type ObservabilitySet, RangeSet, rangesOverlap, type Table } from 'dexie'
import type { PreferenceValue } from './preferences'

export interface SealedText {
  iv: Uint8Array<ArrayBuffer>
  sealed: ArrayBuffer
}

/** What belongs to the device and to no person: small, and open to every tab and to the service worker. */
class DeviceStore extends Dexie {
  declare preferences: Table<PreferenceValue, string>
  declare secrets: Table<SealedText, string>
  declare sealingKeys: Table<CryptoKey, string>

  constructor() {
    // A renewed token that a power cut takes back would end the session.
    super('ordana_device', { chromeTransactionDurability: 'strict', cache: 'disabled' })
    this.version(1).stores({ preferences: '', secrets: '', sealingKeys: '' })
  }
}

export const deviceStore = new DeviceStore()

/** Hears every write of one entry, whichever context made it. */
export function watchEntry(
  { name }: { name: string },
  key: string,
  changed: () => void,
  signal: AbortSignal,
): void {
  if (signal.aborted) return
  const entry = new RangeSet(key)
  const hear = (written: ObservabilitySet) => {
    // "all": the page was in the browser’s memory for the way back, and may have missed anything.
    const keys = written.all ?? written[`idb://${deviceStore.name}/${name}/`]
    if (keys && rangesOverlap(keys, entry)) changed()
  }
  Dexie.on('storagemutated', hear)
  signal.addEventListener('abort', () => Dexie.on.storagemutated.unsubscribe(hear), { once: true })
}
