import { apiClientProvider } from '@/core/api/client'
import { loadFailureText } from '@/core/api/school-records'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier, notYetShown, type Shown } from '@/core/state'
import type { VisitorLogModel } from './records'
import { loadVisitorLogPage, VISITS_PER_PAGE, type VisitCounts, type VisitStatus } from './visits'

const TYPING_PAUSE_MS = 350
const notCounted: VisitCounts = { todayCount: null, activeCount: null, totalLogs: null }

export interface VisitHistoryState extends Shown<readonly VisitorLogModel[]>, VisitCounts {
  /** As it stands in the search field. */
  readonly search: string
  readonly historyFilter: VisitStatus
  readonly hasMoreLogs: boolean
  readonly more: 'ready' | 'loading' | 'failed'
}

/** The visits that the school knows, page by page; the school also searches them. */
export class VisitHistory extends Notifier<VisitHistoryState> {
  #requests: Latest | null = null
  #typing: ReturnType<typeof setTimeout> | undefined

  constructor(container: Container) {
    super(container, {
      ...notYetShown,
      ...notCounted,
      search: '',
      historyFilter: 'all',
      hasMoreLogs: false,
      more: 'ready',
    })
  }

  protected override start(watching: AbortSignal): void {
    const { signal } = this.container.get(sessionScopeProvider)
    this.#requests = new Latest(AbortSignal.any([watching, signal]))
    watching.addEventListener('abort', () => clearTimeout(this.#typing))
    void this.loadVisitorLogs()
  }

  /** The school is asked when the typing pauses, or at once when there is nothing left to search for. */
  search(search: string): void {
    this.patch({ search })
    clearTimeout(this.#typing)
    if (search === '') void this.loadVisitorLogs()
    else this.#typing = setTimeout(() => void this.loadVisitorLogs(), TYPING_PAUSE_MS)
  }

  filter(historyFilter: VisitStatus): void {
    this.patch({ historyFilter })
    void this.loadVisitorLogs()
  }

  /** Never fails: the state tells how it went. Older answers that arrive later change nothing. */
  async loadVisitorLogs(): Promise<void> {
    clearTimeout(this.#typing)
    this.patch({ isLoading: true, more: 'ready' })
    await this.#load(0)
  }

  async loadMoreVisitorLogs(): Promise<void> {
    const { value, isLoading, more, hasMoreLogs } = this.state
    if (!value || isLoading || more === 'loading' || !hasMoreLogs) return
    this.patch({ more: 'loading' })
    await this.#load(value.length)
  }

  /** Fails when the list does not tell. */
  hasEnded(id: string): boolean {
    const { value, failure } = this.state
    const visit = failure ? null : value?.find(each => each.id === id)
    if (!visit) throw new Error(`The visit ${id} is unknown`)
    return visit.exitTime !== null
  }

  async #load(offset: number): Promise<void> {
    const turn = this.#requests?.next()
    if (!turn?.isCurrent) return
    const { search, historyFilter: status } = this.state
    const query = { search: search.trim(), status, offset }
    try {
      const page = await loadVisitorLogPage(this.container.get(apiClientProvider), query, turn.signal)
      if (turn.isCurrent) this.#take(page, offset === 0)
    } catch (error) {
      if (!turn.isCurrent) return
      if (offset === 0) this.patch({ isLoading: false, failure: loadFailureText(error) })
      else this.patch({ more: 'failed' })
    }
  }

  #take({ logs, stats }: Awaited<ReturnType<typeof loadVisitorLogPage>>, isFirst: boolean): void {
    const before = isFirst ? [] : (this.state.value ?? [])
    const known = new Set(before.map(({ id }) => id))
    const value = [...before, ...logs.filter(({ id }) => !known.has(id))]
    const counts = stats ?? (isFirst ? notCounted : this.state)
    const { todayCount, activeCount, totalLogs } = counts
    const mayFollow = totalLogs === null ? logs.length >= VISITS_PER_PAGE : value.length < totalLogs
    this.patch({
      ...{ value, todayCount, activeCount, totalLogs },
      // A school that sends the same page again would be asked for ever.
      hasMoreLogs: mayFollow && value.length > before.length,
      isLoading: false,
      failure: false,
      more: 'ready',
    })
  }
}
