const CACHE = 'avatar_cache'
const CONFIRMED_AT = 'x-confirmed-at'
const SIZE = 'x-size'

const MEGABYTE = 1_000_000

interface KeptPhoto {
  readonly photo: Blob
  readonly etag: string | null
  readonly confirmedAt: number
}

/** The photos on this device. They can be downloaded again, so they make room for everything else. */
export class PhotoStore {
  #storedSinceLook = Number.POSITIVE_INFINITY

  constructor(private readonly limit = 40 * MEGABYTE) {}

  async get(url: string): Promise<KeptPhoto | null> {
    const kept = await (await caches.open(CACHE)).match(url)
    if (!kept) return null
    const { headers } = kept
    return {
      // A copy: the browser frees no photo whose own bytes are on the screen.
      photo: new Blob([await kept.arrayBuffer()], { type: headers.get('content-type') ?? '' }),
      etag: headers.get('etag'),
      confirmedAt: Number(headers.get(CONFIRMED_AT)),
    }
  }

  async put(url: string, photo: Blob, etag: string | null): Promise<void> {
    const cache = await caches.open(CACHE)
    const headers = { [CONFIRMED_AT]: String(Date.now()), ...(etag && { etag }) }
    // The list of requests then tells the sizes without opening each photo.
    const request = new Request(url, { headers: { [SIZE]: String(photo.size) } })
    await cache.put(request, new Response(photo, { headers }))
    this.#storedSinceLook += photo.size
    if (this.#storedSinceLook < this.limit / 10) return
    this.#storedSinceLook = 0
    const total = (await cache.keys()).reduce((sum, each) => sum + sizeOf(each), 0)
    if (total > this.limit) await this.free(total - this.limit)
  }

  /** Removes the photos that were stored or confirmed longest ago; false when there is none. */
  async free(bytes = MEGABYTE): Promise<boolean> {
    const cache = await caches.open(CACHE)
    const oldestFirst = await cache.keys()
    let freed = 0
    // One by one: deleting the whole cache frees no space while something still uses it.
    for (const request of oldestFirst) {
      if (freed >= bytes) break
      await cache.delete(request)
      freed += sizeOf(request)
    }
    return oldestFirst.length > 0
  }

  async clear(): Promise<void> {
    await caches.delete(CACHE)
  }
}

const sizeOf = (request: Request) => Number(request.headers.get(SIZE))
