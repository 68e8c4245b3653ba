const SOON_MS = 20_000
const MANY = 10

/** Students queue at a scan screen: their records go up in batches, ten at a time or after twenty seconds. */
export class UploadCounter {
  #count = 0
  #timer: ReturnType<typeof setTimeout> | null = null

  constructor(private readonly upload: () => Promise<void>) {}

  add(count: number): void {
    this.#count += count
    if (this.#count >= MANY) void this.flush()
    else this.#timer ??= setTimeout(() => void this.flush(), SOON_MS)
  }

  flush(): Promise<void> {
    this.stop()
    this.#count = 0
    return this.upload()
  }

  stop(): void {
    if (this.#timer) clearTimeout(this.#timer)
    this.#timer = null
  }
}
