import { apiClientProvider } from '@/core/api/client'
import type { Container } from '@/core/state'
import { fetchMerchantTransactions, type MerchantModel } from '../merchants'
import type { PosTransactionModel } from '../pos-transaction'

/** How long "Bayar" may wait for the school's sales: a customer stands there. */
const PATIENCE_MS = 5_000

type MerchantId = MerchantModel['id']

/** Asks the school for its sales before somebody is charged, and hands them to `hear`. */
export class SalesCheck {
  #asking = new AbortController()
  /** The question under way, and whether it was answered. */
  #running: Promise<boolean> | null = null

  constructor(
    private readonly container: Container,
    private readonly hear: (merchantId: MerchantId, sales: readonly PosTransactionModel[]) => void,
  ) {}

  /** Waits for five seconds at most, with or without an answer. */
  async run(merchants: ReadonlySet<MerchantId>, session: AbortSignal): Promise<void> {
    const earlier = this.#running
    // On a slow line the answer to an earlier question may be about to come. It is asked again only if that one hangs.
    if (earlier && (await within(PATIENCE_MS / 2, earlier))) return
    const question = this.#ask(merchants, session).finally(() => {
      if (this.#running === question) this.#running = null
    })
    this.#running = question
    await within(earlier ? PATIENCE_MS / 2 : PATIENCE_MS, question)
  }

  /** Drops the answers that are still to come: they do not know of the payment that begins now. */
  cancel(): void {
    this.#asking.abort()
    this.#asking = new AbortController()
  }

  #ask(merchants: ReadonlySet<MerchantId>, session: AbortSignal): Promise<boolean> {
    const api = this.container.get(apiClientProvider)
    const signal = AbortSignal.any([session, this.#asking.signal])
    const lists = [...merchants].map(async id => {
      const sales = await fetchMerchantTransactions(api, id, signal)
      if (sales && !signal.aborted) this.hear(id, sales)
    })
    return Promise.all(lists).then(
      () => true,
      () => false,
    )
  }
}

const within = (ms: number, work: Promise<boolean>): Promise<boolean> =>
  Promise.race([work, new Promise<false>(resolve => setTimeout(resolve, ms, false))])
