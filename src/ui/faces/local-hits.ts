const HIT_KEEPS_MS = 3000

/** Without the school, a student counts as recognised when two looks in a row agree. */
export class LocalHits {
  #hit: { readonly serverId: string; readonly at: number } | null = null

  /** True from the second look on. */
  confirmHit(serverId: string, now: number): boolean {
    const isConfirmed = this.#hit?.serverId === serverId && this.isConfirming(now)
    this.#hit = { serverId, at: now }
    return isConfirmed
  }

  forgetHit(): void {
    this.#hit = null
  }

  /** The first look was so recent that the next one may decide. */
  isConfirming(now: number): boolean {
    return this.#hit !== null && now - this.#hit.at <= HIT_KEEPS_MS
  }
}
