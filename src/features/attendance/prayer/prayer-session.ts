import { apiClientProvider } from '@/core/api/client'
import { ApiException, type SchoolApi } from '@/core/api/contract'
import { apiPath } from '@/core/api/path'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier } from '@/core/state'
import { syncServiceProvider } from '@/core/sync/service'
import { applyPrayerSessionAnswer, isAnotherDay, type PrayerSession } from '../rules'
import { keepPrayerAnswer, keptPrayerAnswer } from './kept-answer'

const POLL_MS = 10_000
const PATIENCE_MS = 30_000

/**
 * One prayer as the school keeps it: the panel shows it, and the scans of its desk are judged by it. Another
 * device may start it, so the school is asked again and again while somebody watches.
 */
export class PrayerSessionNotifier extends Notifier<PrayerSession | null> {
  readonly #api: SchoolApi
  readonly #loads: Latest
  /** When the school was asked for what is held. */
  #askedAt = new Date()
  #isAsking = false

  constructor(
    container: Container,
    private readonly kegiatanId: string,
  ) {
    super(container, applyPrayerSessionAnswer(null, keptPrayerAnswer(kegiatanId, new Date())))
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

  /** The session that counts now. With the school's day it ends, for the panel as for the scans. */
  at(now: Date): PrayerSession | null {
    if (this.state && isAnotherDay(this.#askedAt, now)) this.state = null
    return this.state
  }

  /** Never fails: the last session stays, and the next try comes soon. */
  async loadPrayerSession(): Promise<void> {
    const now = new Date()
    this.at(now)
    // On a slow line an answer takes longer than the pause between two questions.
    if (this.#isAsking) return
    this.#isAsking = true
    const { signal } = this.#loads.next()
    try {
      const answer = await this.#api.apiGet(apiPath`absensi/shalat/${this.kegiatanId}`, {
        signal,
        receiveTimeoutMs: PATIENCE_MS,
      })
      if (!signal.aborted) this.#take(answer, now)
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
      // The school forgives those whom it knows as late. What it refuses to take does not stand in the way.
      if (cancel) await this.container.get(syncServiceProvider.notifier).flushPendingUploads()
      const now = new Date()
      const answer = await this.#api.apiPost(`absensi/shalat/${cancel ? 'batal' : 'mulai'}`, body)
      // An answer still on its way may know nothing of this yet, and late students would count as present.
      this.#loads.cancel()
      this.#take(answer, now)
      return null
    } catch (error) {
      return error instanceof ApiException ? error.message : 'Gagal menghubungi server.'
    }
  }

  #take(answer: unknown, askedAt: Date): void {
    const session = applyPrayerSessionAnswer(this.state, answer)
    if (session === this.state) return
    this.#askedAt = askedAt
    this.state = session
    keepPrayerAnswer(this.kegiatanId, askedAt, answer)
  }
}
