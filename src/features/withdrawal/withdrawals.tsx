import { SchoolRecords } from '@/core/api/school-records'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Notifier, notifierProvider } from '@/core/state'
import { snackbarsProvider } from '@/ui/overlays'
import { pageStackProvider } from '@/ui/pages'
import { candidateSearchProvider } from './candidate-search'
import { askContinueStudy } from './continue-study'
import { showBoyongDetailSheet } from './DetailSheet'
import { showReasonPicker } from './ReasonPickerSheet'
import type { BoyongCandidate } from './records'
import { boyongErrorText, boyongRepositoryProvider, withBoyongText } from './repository'
import { isIssued } from './status'

export const boyongSubmissionsProvider = notifierProvider((watch, container) => {
  const repository = watch(boyongRepositoryProvider)
  return new SchoolRecords(container, watch(sessionScopeProvider), signal =>
    repository.fetchBoyongSubmissions(signal).catch(withBoyongText),
  )
})

/** A reason can be written as well as chosen. */
const REASONS_MS = 2000
const noReasonsAfter = (ms: number) => new Promise<string[]>(resolve => setTimeout(() => resolve([]), ms))

export type BoyongTab = 'diproses' | 'ajukan' | 'riwayat'

interface WithdrawalsState {
  readonly tab: BoyongTab
  /** Something is being changed at the school; one thing at a time. */
  readonly isBusy: boolean
}

/** Submits withdrawals and takes them back. */
export class Withdrawals extends Notifier<WithdrawalsState> {
  #open = AbortSignal.abort()
  #isFlowOpen = false

  constructor(container: Container) {
    super(container, { tab: 'diproses', isBusy: false })
  }

  protected override start(watching: AbortSignal): void {
    this.#open = AbortSignal.any([watching, this.container.get(sessionScopeProvider).signal])
    this.state = { tab: 'diproses', isBusy: false }
  }

  show(tab: BoyongTab): void {
    this.patch({ tab })
  }

  async startBoyongSubmission(candidate: BoyongCandidate): Promise<void> {
    if (this.#isFlowOpen || this.state.isBusy) return
    this.#isFlowOpen = true
    const wish = await this.#askForSubmission(candidate).finally(() => {
      this.#isFlowOpen = false
    })
    if (!wish || this.#open.aborted) return
    const submit = async () => {
      await this.#repository.submitBoyong(candidate.id, wish.reason, wish.lanjut)
      this.container.get(candidateSearchProvider.notifier).clear()
      this.show('diproses')
      await this.#reloadSubmissions()
    }
    await this.#runBoyongAction(submit, `${candidate.nama} masuk daftar santri boyong.`)
  }

  /** True only when the school has taken it back. */
  async confirmBoyongCancel(id: string, nama: string, status: string): Promise<boolean> {
    if (this.#isFlowOpen || this.state.isBusy) return false
    this.#isFlowOpen = true
    const reason = await showReasonPicker(this.container, {
      title: `Batalkan boyong: ${nama}`,
      subtitle: isIssued(status)
        ? 'Surat menjadi tidak berlaku dan data santri dipulihkan.'
        : 'Status santri dipulihkan dan kembali wajib absensi asrama.',
      confirmLabel: 'Batalkan boyong',
      isDestructive: true,
    }).finally(() => {
      this.#isFlowOpen = false
    })
    if (!reason || this.#open.aborted) return false
    let isCancelled = false
    const cancel = async () => {
      await this.#repository.cancelBoyong(id, reason)
      isCancelled = true
      await this.#reloadSubmissions()
    }
    await this.#runBoyongAction(cancel, 'Pengajuan dibatalkan.')
    return isCancelled
  }

  /** None when somebody has left it on the way. */
  async #askForSubmission(candidate: BoyongCandidate) {
    const pages = this.container.get(pageStackProvider.notifier)
    const page = pages.top
    // Asked for while somebody reads, so that nobody waits for them between two sheets.
    const reasons = this.#repository.fetchBoyongReasons().catch(() => [])
    const detail = await showBoyongDetailSheet(this.container, candidate.id, { isSelectable: true })
    if (!detail || this.#open.aborted) return null
    const presets = await Promise.race([reasons, noReasonsAfter(REASONS_MS)])
    if (this.#open.aborted || pages.top !== page) return null
    const reason = await showReasonPicker(this.container, {
      title: `Ajukan boyong: ${candidate.nama}`,
      subtitle: 'Status santri langsung berubah dan kamarnya dikosongkan.',
      confirmLabel: 'Ajukan',
      presets,
    })
    if (!reason || this.#open.aborted) return null
    if (detail.lembaga.length === 0) return { reason }
    const lanjut = await askContinueStudy(this.container, detail.lembaga)
    return lanjut === undefined ? null : { reason, lanjut }
  }

  async #runBoyongAction(action: () => Promise<void>, success: string): Promise<void> {
    const open = this.#open
    this.patch({ isBusy: true })
    const outcome = await action().then(
      () => ({ text: success, colour: '#2E7D32' }),
      error => ({ text: boyongErrorText(error), colour: '#BA1A1A' }),
    )
    if (open.aborted) return
    this.patch({ isBusy: false })
    this.container.get(snackbarsProvider.notifier).show(outcome)
  }

  #reloadSubmissions = () => this.container.get(boyongSubmissionsProvider.notifier).reload()

  get #repository() {
    return this.container.get(boyongRepositoryProvider)
  }
}

export const withdrawalsProvider = notifierProvider((_watch, container) => new Withdrawals(container))
