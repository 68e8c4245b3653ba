import { CardReaders, nfcCardNumber } from '@/core/cards'
import { platformProvider } from '@/core/device'
import { scanFeedbackServiceProvider } from '@/core/sounds'
import { type Container, Notifier } from '@/core/state'
import { showVisitDeskSnackBar } from './messages'

/** For what a card is held to the phone. */
export type NfcTarget = 'visit' | 'record_ayah' | 'record_ibu'

export interface IdCardNfcState {
  /** Null until it is known. */
  readonly nfcAvailable: boolean | null
  readonly nfcTarget: NfcTarget | null
}

/** Gets the number that a USB reader would type, and the identifier as the phone read it. */
type Found = (uid: string, rawHex: string) => void

/** The phone's own reader for identity cards: one card for one target. */
export class IdCardNfc extends Notifier<IdCardNfcState> {
  readonly readers: CardReaders
  #found: Found = () => {}

  constructor(container: Container) {
    super(container, { nfcAvailable: null, nfcTarget: null })
    this.readers = new CardReaders(container, {
      card: rawHex => this.onWaliNfcTag(rawHex),
      unreadable: () => this.onWaliNfcTag(null),
      nfcFailed: error => this.#fail(error),
    })
  }

  protected override start(watching: AbortSignal): void {
    void this.checkWaliNfcAvailability()
    watching.addEventListener('abort', () => this.stopWaliNfcScan())
  }

  /** A browser alone reads no identity cards, only the host's reader does. */
  async checkWaliNfcAvailability(): Promise<void> {
    const { host } = this.container.get(platformProvider)
    this.patch({ nfcAvailable: host.isPresent && (await this.readers.hasNfc()) })
  }

  /** Ends the reading for another target. */
  startWaliNfcScan(nfcTarget: NfcTarget, found: Found): void {
    if (!this.state.nfcAvailable) {
      this.#fail()
      return
    }
    this.#found = found
    this.patch({ nfcTarget })
    this.readers.read('nfc')
  }

  stopWaliNfcScan(): void {
    this.readers.read(null)
    this.patch({ nfcTarget: null })
  }

  onWaliNfcTag(tagUid: string | null): void {
    const { nfcTarget } = this.state
    this.stopWaliNfcScan()
    if (tagUid) {
      const rawHex = tagUid.toUpperCase()
      const uid = nfcCardNumber(rawHex)
      console.debug(`📡 [NFC Kunjungan] rawHex=${rawHex} -> canonical=${uid} (target=${nfcTarget})`)
      this.#found(uid, rawHex)
      return
    }
    this.container.get(scanFeedbackServiceProvider).playErrorFeedback()
    showVisitDeskSnackBar(this.container, 'Gagal membaca UID dari kartu/KTP.')
  }

  #fail(error?: unknown): void {
    this.stopWaliNfcScan()
    showVisitDeskSnackBar(
      this.container,
      error === undefined
        ? 'Sensor NFC tidak tersedia. Gunakan input USB OTG / manual.'
        : `Gagal memulai sesi NFC: ${error instanceof Error ? error.message : error}`,
    )
  }
}
