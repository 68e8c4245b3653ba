/** Those who listen, each until its signal aborts. */
export class Listeners<T extends unknown[]> {
  readonly #all = new Set<(...heard: T) => void>()

  add(listener: (...heard: T) => void, signal: AbortSignal): void {
    if (signal.aborted) return
    const entry = (...heard: T) => listener(...heard)
    this.#all.add(entry)
    signal.addEventListener('abort', () => this.#all.delete(entry), { once: true })
  }

  tell(...heard: T): void {
    for (const listener of [...this.#all]) listener(...heard)
  }

  get count(): number {
    return this.#all.size
  }
}
