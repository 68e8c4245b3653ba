import type { CardSource } from '@/core/cards'
import { Latest } from '@/core/state'
import type { Platform } from '@/platform'

/** A reader without an Enter key: fewer characters than these are noise. */
const SHORTEST_NUMBER = 4

interface Heard {
  card(raw: string, source: CardSource): void
  /** A tag that does not tell its identifier. */
  unreadable(): void
  /** The reader that waits for cards now. */
  active(reader: CardSource | null): void
}

/** The desk's two readers, of which at most one waits for cards. */
export class CardReaders {
  readonly #sessions = new Latest()

  constructor(
    private readonly device: Pick<Platform, 'nfc' | 'cardKeys'>,
    private readonly heard: Heard,
  ) {}

  async hasNfc(): Promise<boolean> {
    try {
      return await this.device.nfc.isAvailable()
    } catch (error) {
      console.debug(`📡 [NFC] Error checking availability: ${error}`)
      return false
    }
  }

  /** False when the device has no NFC, or has it switched off. */
  async startNfcSession(): Promise<boolean> {
    const session = this.#sessions.next()
    this.heard.active(null)
    const hasNfc = await this.hasNfc()
    if (!session.isCurrent) return true
    if (!hasNfc) return false
    const found = ({ uid }: { uid: string | null }) =>
      uid ? this.heard.card(uid, 'nfc') : this.heard.unreadable()
    try {
      console.debug('📡 [NFC] Starting NFC session...')
      await this.device.nfc.start(found, session.signal)
      if (session.isCurrent) this.heard.active('nfc')
    } catch (error) {
      console.debug(`📡 [NFC] Error starting NFC session: ${error}`)
    }
    return true
  }

  startUsbInput(): void {
    const { signal } = this.#sessions.next()
    this.device.cardKeys.listen((text, closed) => {
      if (closed || text.length >= SHORTEST_NUMBER) this.heard.card(text, 'usb')
    }, signal)
    this.heard.active('usb')
  }

  stopAllReaders(): void {
    this.#sessions.cancel()
    this.heard.active(null)
  }
}
