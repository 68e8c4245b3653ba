/** At most this much is lost when the page is closed during a download. */
const PIECE_BYTES = 256 * 1024
/** After this silence the connection is given up. The next attempt continues where this one ended. */
const SILENCE_MS = 30_000

/**
 * Downloads a file in pieces, which wait in the cache, each under the offset at which it begins: an interrupted
 * download continues there. The build names a file by its content, so pieces of two versions never mix.
 */
export class ArrivingFile {
  readonly #line = new AbortController()
  #pieces: Blob[] = []
  #length = 0

  constructor(
    private readonly cache: Cache,
    private readonly url: string,
    private readonly count: (bytes: number) => void,
  ) {}

  /** Fails when the connection breaks, and continues from there the next time. */
  async fetch(): Promise<void> {
    for (let piece = await this.#nextKept(); piece; piece = await this.#nextKept()) this.#add(piece)
    this.count(this.#length)
    const answer = (await this.#askForRest()) ?? (await this.#beginAnew())
    await this.#receive(answer)
    // Browsers start a WebAssembly program only with the right content type, so it is kept.
    const whole = new Blob(this.#pieces, { type: this.#pieces[0]?.type })
    await this.cache.put(this.url, new Response(whole))
    await this.#forgetPieces()
  }

  get #place(): string {
    return `${this.url}?from=${this.#length}`
  }

  async #nextKept(): Promise<Blob | undefined> {
    return (await this.cache.match(this.#place))?.blob()
  }

  #add(piece: Blob): void {
    this.#pieces.push(piece)
    this.#length += piece.size
  }

  /** None when the server cannot go on in the middle of the file. */
  async #askForRest(): Promise<Response | null> {
    if (this.#length === 0) return null
    // Ranges arrive uncompressed, so offsets fit the file itself. The browser's cache might mix in compressed parts.
    const answer = await this.#ask({ headers: { Range: `bytes=${this.#length}-` }, cache: 'no-store' })
    const { status, headers } = answer
    const isRest = status === 206 && headers.get('Content-Range')?.startsWith(`bytes ${this.#length}-`)
    if (isRest && !headers.has('Content-Encoding')) return answer
    // Whatever came is dropped: a request without a range gets the whole file compressed.
    await answer.body?.cancel()
    return null
  }

  async #beginAnew(): Promise<Response> {
    const answer = await this.#ask()
    await this.#forgetPieces()
    this.count(-this.#length)
    this.#pieces = []
    this.#length = 0
    return answer
  }

  async #ask(options?: RequestInit): Promise<Response> {
    const answer = await this.#hear(fetch(this.url, { ...options, signal: this.#line.signal }))
    const { ok, status, headers } = answer
    // Some servers send the start page in place of a missing file.
    const isPage = headers.get('Content-Type')?.startsWith('text/html')
    if (status !== 416 && (!ok || isPage)) throw new Error(`${this.url}: ${status}`)
    return answer
  }

  async #receive({ body, headers }: Response): Promise<void> {
    const type = headers.get('Content-Type') ?? ''
    const whole = Number(headers.get('Content-Range')?.split('/')[1])
    const reader = (body as ReadableStream<Uint8Array<ArrayBuffer>>).getReader()
    let piece = new Blob([], { type })
    const keep = async () => {
      if (piece.size > 0) await this.cache.put(this.#place, new Response(piece))
      this.#add(piece)
      piece = new Blob([], { type })
    }
    try {
      for (let next = await this.#hear(reader.read()); !next.done; next = await this.#hear(reader.read())) {
        this.count(next.value.length)
        piece = new Blob([piece, next.value], { type })
        if (piece.size >= PIECE_BYTES) await keep()
      }
      const length = this.#length + piece.size
      if (whole && whole !== length) throw new Error(`${this.url}: ${length} of ${whole} bytes`)
    } catch (error) {
      await keep()
      throw error
    }
    this.#add(piece)
  }

  async #hear<T>(next: Promise<T>): Promise<T> {
    const silence = setTimeout(() => this.#line.abort(new Error(`${this.url}: silence`)), SILENCE_MS)
    return next.finally(() => clearTimeout(silence))
  }

  async #forgetPieces(): Promise<void> {
    const pieces = (await this.cache.keys()).filter(({ url }) => url.startsWith(`${this.url}?from=`))
    await Promise.all(pieces.map(request => this.cache.delete(request)))
  }
}
