import { apiClientProvider } from '@/core/api/client'
import { apiErrorText } from '@/core/api/contract'
import { platformProvider } from '@/core/device'
import { type Container, Latest, Notifier } from '@/core/state'
import type { MerchantModel } from '../merchants'
import { type CardHolderInfo, CardRefusal, verifyCard } from './payment'

export type CardCheckState =
  | { readonly status: 'scanning' | 'verifying' }
  | { readonly status: 'confirmed'; readonly cardUid: string; readonly holder: CardHolderInfo }
  | { readonly status: 'error'; readonly message: string }

const NO_NFC = 'Kartu belum dapat dibaca. Nyalakan NFC dan izinkan aplikasi memakainya, lalu coba lagi.'

/** Reads one card and asks the school about it. The reader rests when the check is no longer watched. */
export class CardCheck extends Notifier<CardCheckState> {
  /** At most one thing runs: the reader, or a question about the card that it has read. */
  #steps = new Latest()

  constructor(
    container: Container,
    private readonly merchant: MerchantModel,
  ) {
    super(container, { status: 'scanning' })
  }

  protected override start(watching: AbortSignal): void {
    this.#steps = new Latest(watching)
    void this.startKasirNfcScan()
  }

  async startKasirNfcScan(): Promise<void> {
    const step = this.#steps.next()
    const { nfc } = this.container.get(platformProvider)
    this.state = { status: 'scanning' }
    try {
      if (!(await nfc.isAvailable())) throw new Error('Sensor NFC tidak tersedia.')
      if (!step.isCurrent) return
      // A card without a readable identifier is ignored, and the reader goes on.
      await nfc.start(({ uid }) => uid && void this.verifyCardForPayment(uid), step.signal)
    } catch (error) {
      console.debug(`📡 [NFC] Gagal mendengarkan sesi: ${error}`)
      if (step.isCurrent) this.state = { status: 'error', message: NO_NFC }
    }
  }

  stopKasirNfcScan(): void {
    this.#steps.cancel()
  }

  async verifyCardForPayment(cardUid: string): Promise<void> {
    const step = this.#steps.next()
    this.state = { status: 'verifying' }
    const api = this.container.get(apiClientProvider)
    const checked = await verifyCard(
      api,
      cardUid,
      this.merchant,
      'Kartu tidak terdaftar / tidak aktif.',
    ).then(
      holder => ({ status: 'confirmed', cardUid, holder }) as const,
      error => ({ status: 'error', message: messageOf(error) }) as const,
    )
    if (step.isCurrent) this.state = checked
  }
}

const messageOf = (error: unknown) =>
  error instanceof CardRefusal ? error.message : `Gagal verifikasi: ${apiErrorText(error)}`
