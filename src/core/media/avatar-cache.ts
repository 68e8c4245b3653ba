import { provider } from '@/core/state'
import { fetchPhoto } from './fetch-photo'

const CACHE = 'avatar_cache'
const CONFIRMED_AT = 'x-confirmed-at'
const FRESH_MS = 7 * 24 * 60 * 60_000

/**
 * Keeps each photo on the device, so that it shows at once and without a network. After a week the server is
 * asked whether it has changed.
 */
export class AvatarCache {
  /** Photos seen since the start, as addresses that an image can show at once. */
  readonly memoryFiles = new Map<string, string>()
  readonly pendingFetches = new Map<string, Promise<string | null>>()

  /** Never fails; none when the photo is neither on the device nor to be had. */
  getAvatarFile(url: string): Promise<string | null> {
    const known = this.memoryFiles.get(url)
    if (known) return Promise.resolve(known)
    const running = this.pendingFetches.get(url)
    if (running) return running
    const pending = this.#open(url).finally(() => this.pendingFetches.delete(url))
    this.pendingFetches.set(url, pending)
    return pending
  }

  async clearAvatarCache(): Promise<void> {
    for (const file of this.memoryFiles.values()) URL.revokeObjectURL(file)
    this.memoryFiles.clear()
    this.pendingFetches.clear()
    await caches.delete(CACHE)
  }

  async #open(url: string): Promise<string | null> {
    try {
      const photo = await this.#downloadAvatar(url)
      if (!photo) return null
      const file = URL.createObjectURL(photo)
      this.memoryFiles.set(url, file)
      return file
    } catch {
      return null
    }
  }

  async #downloadAvatar(url: string): Promise<Blob | null> {
    const cache = await caches.open(CACHE)
    const kept = await cache.match(url)
    if (kept) {
      const photo = await kept.blob()
      if (Date.now() - Number(kept.headers.get(CONFIRMED_AT)) < FRESH_MS) return photo
      const etag = kept.headers.get('etag')
      const answer = await fetchPhoto(url, etag).catch(() => null)
      if (!answer) return photo
      if (answer.status === 304) return keep(cache, url, photo, etag)
      if (answer.photo.size > 0) return keep(cache, url, answer.photo, answer.etag)
    }
    const { photo, etag } = await fetchPhoto(url)
    return photo.size > 0 ? keep(cache, url, photo, etag) : null
  }
}

/** A full device still shows the photo. */
async function keep(cache: Cache, url: string, photo: Blob, etag: string | null): Promise<Blob> {
  const headers = { [CONFIRMED_AT]: String(Date.now()), ...(etag && { etag }) }
  await cache.put(url, new Response(photo, { headers })).catch(() => {})
  return photo
}

export const avatarCacheProvider = provider(() => new AvatarCache())
