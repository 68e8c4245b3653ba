import Dexie, { type ObservabilitySet, RangeSet, rangesOverlap, type Table } from 'dexie'
import type { PreferenceValue } from './preferences'

export interface SealedText {
  iv: Uint8Array<ArrayBuffer>
  sealed: ArrayBuffer
}

/** Small values that all tabs and the service worker share. */
class DeviceStore extends Dexie {
  declare preferences: Table<PreferenceValue, string>
  declare secrets: Table<SealedText, string>
  declare sealingKeys: Table<CryptoKey, string>

  constructor() {
    // Writes must survive a power cut: losing a renewed token would end the session.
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
    // "all" is set when the page returns from the back/forward cache, where it may have missed any change.
    const keys = written.all ?? written[`idb://${deviceStore.name}/${name}/`]
    if (keys && rangesOverlap(keys, entry)) changed()
  }
  Dexie.on('storagemutated', hear)
  signal.addEventListener('abort', () => Dexie.on.storagemutated.unsubscribe(hear), { once: true })
}
