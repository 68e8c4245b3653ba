/**
 * Lets a newer request make an older one void: lists with a search, a filter or pages take a turn before
 * each request and drop the answer when the turn is over.
 */
export class Latest {
  #running = new AbortController()

  constructor(private readonly owner?: AbortSignal) {}

  next(): Turn {
    this.#running.abort()
    this.#running = new AbortController()
    const signal = this.owner ? AbortSignal.any([this.owner, this.#running.signal]) : this.#running.signal
    return {
      signal,
      get isCurrent() {
        return !signal.aborted
      },
    }
  }

  cancel(): void {
    this.#running.abort()
  }
}

export interface Turn {
  readonly signal: AbortSignal
  readonly isCurrent: boolean
}
