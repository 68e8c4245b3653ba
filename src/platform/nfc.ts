import { Listeners } from './listeners'

export interface NfcTag {
  /** The identifier bytes as hexadecimal digits, two for each byte; none when the card does not tell. */
  readonly uid: string | null
}

export interface NfcReader {
  isAvailable(): Promise<boolean>
  /** Reads tags one after another until the signal aborts; rejects when reading cannot begin. */
  start(found: (tag: NfcTag) => void, signal: AbortSignal): Promise<void>
}

/** Web NFC, which TypeScript's own types do not know. */
interface WebNfcReader extends EventTarget {
  scan(options: { signal: AbortSignal }): Promise<void>
}
type WebNfc = new () => WebNfcReader

export function browserNfc(): NfcReader {
  const Reader = (globalThis as { NDEFReader?: WebNfc }).NDEFReader
  return {
    async isAvailable() {
      if (!Reader) return false
      const permission = await navigator.permissions.query({ name: 'nfc' as PermissionName })
      if (permission.state !== 'granted') return permission.state === 'prompt'
      // Every Android browser has the interface: only a scan tells whether a reader is there and switched on.
      const trial = new AbortController()
      return new Reader()
        .scan({ signal: trial.signal })
        .then(() => true)
        .catch(() => false)
        .finally(() => trial.abort())
    },
    async start(found, signal) {
      if (!Reader) throw new Error('This device reads no NFC cards.')
      const reader = new Reader()
      reader.addEventListener(
        'reading',
        event => found({ uid: uidOf((event as Event & { serialNumber: string }).serialNumber) }),
        { signal },
      )
      reader.addEventListener('readingerror', () => found({ uid: null }), { signal })
      await reader.scan({ signal })
    },
  }
}

const uidOf = (serialNumber: string) => serialNumber.replaceAll(':', '') || null

/** `tap` holds a card to the phone; it tells whether somebody was reading. */
export function scriptedNfc({ isAvailable = true } = {}) {
  const listeners = new Listeners<[tag: NfcTag]>()
  const reader = {
    /** Switches the phone's NFC on and off. */
    hasNfc: isAvailable,
    get isReading() {
      return listeners.count > 0
    },
    tap(uid: string | null) {
      listeners.tell({ uid })
      return listeners.count > 0
    },
    isAvailable: async () => reader.hasNfc,
    async start(found: (tag: NfcTag) => void, signal: AbortSignal) {
      if (!reader.hasNfc) throw new Error('This device reads no NFC cards.')
      listeners.add(found, signal)
    },
  }
  return reader
}
