import { apiClientProvider } from '@/core/api/client'
import { ApiException, type SchoolApi } from '@/core/api/contract'
import { apiPath } from '@/core/api/path'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier } from '@/core/state'
import { applyPrayerSessionAnswer, type PrayerSession } from '../rules'

const POLL_MS = 10_000
const PATIENCE_MS = 30_000

/** A prayer as the school keeps it: another device may start it, so it is asked for again and again. */
export class PrayerSessionNotifier extends Notifier<PrayerSession | null> {
  readonly #api: SchoolApi
  readonly #loads: Latest
  #isAsking = false

  constructor(
    container: Container,
    private readonly kegiatanId: string,
  ) {
    super(container, null)
    this.#api = container.get(apiClientProvider)
    this.#loads = new Latest(container.get(sessionScopeProvider).signal)
  }

  protected override start(watching: AbortSignal): void {
    void this.loadPrayerSession()
    const poll = setInterval(() => void this.loadPrayerSession(), POLL_MS)
    watching.addEventListener('abort', () => {
      clearInterval(poll)
      this.#loads.cancel()
    })
  }

  /** Never fails: the last session stays, and the next try comes soon. */
  async loadPrayerSession(): Promise<void> {
    // On a slow line an answer takes longer than the pause between two questions.
    if (this.#isAsking) return
    this.#isAsking = true
    const { signal } = this.#loads.next()
    try {
      const answer = await this.#api.apiGet(apiPath`absensi/shalat/${this.kegiatanId}`, {
        signal,
        receiveTimeoutMs: PATIENCE_MS,
      })
      if (!signal.aborted) this.state = applyPrayerSessionAnswer(this.state, answer)
    } catch {
      // Without the school the desk goes on with what it knows.
    } finally {
      this.#isAsking = false
    }
  }

  /** Starts the prayer for a group, or cancels its start; gives the reason when that was refused. */
  async sendPrayerSessionAction(cancel: boolean, golongan: string, password: string): Promise<string | null> {
    const body = { kegiatanId: this.kegiatanId, golongan, password }
    try {
      const answer = await this.#api.apiPost(`absensi/shalat/${cancel ? 'batal' : 'mulai'}`, body)
      // An answer still on its way may know nothing of this yet, and late students would count as present.
      this.#loads.cancel()
      this.state = applyPrayerSessionAnswer(this.state, answer)
      return null
    } catch (error) {
      return error instanceof ApiException ? error.message : 'Gagal menghubungi server.'
    }
  }
}
