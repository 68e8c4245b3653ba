import { apiClientProvider } from '@/core/api/client'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier } from '@/core/state'
import { keepRenewed } from '@/core/sync/renewal'
import { formatYmd, toWib, type WibTime } from '@/core/time'
import { type MovingPeriode, minAlpaFor, type PeriodeAlpa, periodeAlpaFor } from './periods'
import { parseRekapAlpa, type RekapAlpaEntry, type UrutAlpa } from './recap-entries'

const FRESH_MS = 300_000

export interface AlpaRecapState {
  /** A range that somebody has picked, or one that moves on with each day. */
  readonly periode: MovingPeriode | PeriodeAlpa
  readonly urutAlpa: UrutAlpa
  /** None while they are not loaded. */
  readonly recapRows: readonly RekapAlpaEntry[] | null
  readonly recapLoadedAt: Date | null
  readonly recapLoading: boolean
  readonly recapFailed: boolean
}

export const currentPeriodeAlpa = ({ periode }: Pick<AlpaRecapState, 'periode'>, now: WibTime) =>
  typeof periode === 'string' ? periodeAlpaFor(periode, now) : periode

/** The students who were often absent, as the school counts them. Nothing is stored on the device. */
export class AlpaRecap extends Notifier<AlpaRecapState> {
  #loads = new Latest()
  #isShown = false

  constructor(container: Container) {
    super(container, {
      periode: 'sepuluhHari',
      urutAlpa: 'terbanyak',
      recapRows: null,
      recapLoadedAt: null,
      recapLoading: false,
      recapFailed: false,
    })
  }

  protected override start(watching: AbortSignal): void {
    this.#loads = new Latest(AbortSignal.any([watching, this.container.get(sessionScopeProvider).signal]))
    const renewal = {
      renew: async () => (this.#isShown ? this.loadAlpaRecap({ force: true, isQuiet: true }) : this.forget()),
      isLoading: () => this.state.recapLoading,
      hasFailed: () => this.state.recapFailed,
    }
    keepRenewed(this.container, renewal, watching)
  }

  /** Counting is much work for the school, so it is asked only while somebody looks at the recap. */
  turnTo(isShown: boolean): void {
    this.#isShown = isShown
    if (isShown) void this.loadAlpaRecap()
  }

  setOrder(urutAlpa: UrutAlpa): void {
    this.patch({ urutAlpa })
  }

  setPeriode(periode: AlpaRecapState['periode']): void {
    this.patch({ periode, recapRows: null })
    void this.loadAlpaRecap({ force: true })
  }

  /** The next look at the recap asks the school again. */
  forget(): void {
    this.patch({ recapLoadedAt: null })
  }

  /** Loads rows younger than five minutes only with `force`. `isQuiet` keeps showing them, even after a failure. */
  async loadAlpaRecap({ force = false, isQuiet = false } = {}): Promise<void> {
    if (!force && (this.state.recapLoading || isFresh(this.state.recapLoadedAt, new Date()))) return
    const turn = this.#loads.next()
    const periode = currentPeriodeAlpa(this.state, toWib())
    const minAlpa = minAlpaFor(periode)
    if (!isQuiet) this.patch({ recapLoading: true, recapFailed: false })
    try {
      const answer = await this.container.get(apiClientProvider).apiGet('absensi/rekap-mingguan', {
        queryParameters: {
          tanggalMulai: formatYmd(periode.start),
          tanggalSelesai: formatYmd(periode.end),
          filterKategori: 'SEMUA_SANTRI',
          minAlpa,
          ringkas: 'true',
        },
        signal: turn.signal,
      })
      const recapRows = parseRekapAlpa(answer, minAlpa)
      if (turn.isCurrent)
        this.patch({ recapRows, recapLoadedAt: new Date(), recapLoading: false, recapFailed: false })
    } catch (error) {
      if (!turn.isCurrent) return
      console.warn(`⚠️ [Riwayat] Gagal memuat rekap Alpa: ${error}`)
      const rows = isQuiet ? {} : { recapRows: null, recapLoadedAt: null }
      this.patch({ ...rows, recapLoading: false, recapFailed: true })
    }
  }
}

const isFresh = (loadedAt: Date | null, now: Date) =>
  loadedAt !== null && formatYmd(loadedAt) === formatYmd(now) && now.getTime() - loadedAt.getTime() < FRESH_MS
