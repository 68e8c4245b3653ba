const FAILURES = 2
export const BREAK_MS = 30_000

/** Leaves a service out for a while after failures in a row, so that nobody waits for its time-outs. */
export class CircuitBreaker {
  #failures = 0
  #openUntil = 0

  isOpen(): boolean {
    return Date.now() < this.#openUntil
  }

  /** Gives the failures in a row. Only a reset clears them, so after the pause a single failure opens it again. */
  recordFailure(): number {
    this.#failures += 1
    if (this.#failures >= FAILURES) this.#openUntil = Date.now() + BREAK_MS
    return this.#failures
  }

  reset(): void {
    this.#failures = this.#openUntil = 0
  }
}
