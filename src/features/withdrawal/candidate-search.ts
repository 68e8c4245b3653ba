import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'
import type { BoyongCandidate } from './records'
import { boyongErrorText, boyongRepositoryProvider } from './repository'

const PAUSE_MS = 400

interface CandidateSearchState {
  readonly text: string
  readonly stage: 'tooShort' | 'searching' | 'found' | 'failed'
  /** The last search's students; they stay while the next one runs. */
  readonly candidates: readonly BoyongCandidate[]
  readonly failure: string
}

const empty: CandidateSearchState = { text: '', stage: 'tooShort', candidates: [], failure: '' }

/** Finds students who may be withdrawn, once somebody pauses typing. */
export class CandidateSearch extends Notifier<CandidateSearchState> {
  readonly #latest = new Latest()

  constructor(container: Container) {
    super(container, empty)
  }

  clear(): void {
    this.searchCandidatesDebounced('')
  }

  searchCandidatesDebounced(text: string): void {
    const turn = this.#latest.next()
    const wanted = text.trim()
    if (wanted.length < 2) {
      this.state = { ...empty, text }
      return
    }
    this.patch({ text, stage: 'searching' })
    setTimeout(async () => {
      if (!turn.isCurrent) return
      const repository = this.container.get(boyongRepositoryProvider)
      const change = await repository.searchBoyongCandidates(wanted, turn.signal).then(
        candidates => ({ stage: 'found', candidates }) as const,
        error => ({ stage: 'failed', candidates: [], failure: boyongErrorText(error) }) as const,
      )
      if (turn.isCurrent) this.patch(change)
    }, PAUSE_MS)
  }
}

export const candidateSearchProvider = notifierProvider((_watch, container) => new CandidateSearch(container))
