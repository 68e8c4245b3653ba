/** What the mirror uses of the browser's history. */
export interface BrowserHistory {
  push(depth: number): void
  replace(depth: number): void
  /** Completes when the browser has arrived. */
  back(steps: number): void
  onArrive(arrived: (depth: number) => void, signal: AbortSignal): void
}

export function browserHistory(): BrowserHistory {
  return {
    push: depth => history.pushState({ depth }, ''),
    replace: depth => history.replaceState({ depth }, ''),
    back: steps => history.go(-steps),
    onArrive: (arrived, signal) =>
      window.addEventListener('popstate', event => arrived(Number(event.state?.depth ?? 0)), { signal }),
  }
}

/**
 * Keeps the browser's history as deep as the page stack, so that Android's back gesture takes away one page
 * at a time. The address itself never changes: a reload always starts at the beginning.
 */
export class HistoryMirror {
  #depth = 0
  #travelling = false

  constructor(
    private readonly history: BrowserHistory,
    private readonly wanted: () => number,
    private readonly wentBack: (steps: number) => void,
    signal: AbortSignal,
  ) {
    history.replace(0)
    history.onArrive(depth => this.#arrived(depth), signal)
  }

  follow(): void {
    if (this.#travelling) return
    while (this.#depth < this.wanted()) this.history.push(++this.#depth)
    if (this.#depth > this.wanted()) {
      this.#travelling = true
      this.history.back(this.#depth - this.wanted())
    }
  }

  #arrived(depth: number): void {
    const steps = this.#depth - depth
    const byItself = this.#travelling
    this.#travelling = false
    this.#depth = depth
    if (!byItself && steps > 0) this.wentBack(steps)
    // A page that stayed, or one opened meanwhile, is put back into the history.
    this.follow()
  }
}
