import { provider } from '@/core/state'
import { fetchPhoto } from './fetch-photo'
import { PhotoStore } from './photo-store'

const FRESH_MS = 7 * 24 * 60 * 60_000
/** Photos that stay in memory although nobody shows them: people scroll back. */
const SPARE = 20

/**
 * Keeps each photo on the device, so that it shows at once and without a network. After a week the server is
 * asked whether it has changed.
 */
export class AvatarCache {
  /** Photos in memory, as addresses that an image can show at once. */
  readonly memoryFiles = new Map<string, string>()
  readonly pendingFetches = new Map<string, Promise<string | null>>()
  readonly #viewers = new Set<{ url: string }>()
  readonly #store = new PhotoStore()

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

  /** The photo's address stays good until the result is called. */
  hold(url: string): () => void {
    const viewer = { url }
    this.#viewers.add(viewer)
    return () => {
      this.#viewers.delete(viewer)
      // Delayed, because what replaces the viewer on the screen may show the same photo.
      queueMicrotask(() => this.#forgetUnseen())
    }
  }

  async clearAvatarCache(): Promise<void> {
    for (const file of this.memoryFiles.values()) URL.revokeObjectURL(file)
    this.memoryFiles.clear()
    this.pendingFetches.clear()
    await this.#store.clear()
  }

  /** Removes photos, which can be downloaded again, to make room for records. False when no photo is left. */
  makeRoom(): Promise<boolean> {
    return this.#store.free().catch(() => false)
  }

  #forgetUnseen(): void {
    const seen = new Set([...this.#viewers].map(({ url }) => url))
    const unseen = [...this.memoryFiles].filter(([url]) => !seen.has(url))
    for (const [url, file] of unseen.slice(0, -SPARE)) {
      URL.revokeObjectURL(file)
      this.memoryFiles.delete(url)
    }
  }

  async #open(url: string): Promise<string | null> {
    try {
      const photo = await this.#downloadAvatar(url)
      if (!photo) return null
      const file = URL.createObjectURL(photo)
      this.memoryFiles.set(url, file)
      this.#forgetUnseen()
      return file
    } catch {
      return null
    }
  }

  async #downloadAvatar(url: string): Promise<Blob | null> {
    const kept = await this.#store.get(url)
    if (kept) {
      const { photo, etag, confirmedAt } = kept
      if (Date.now() - confirmedAt < FRESH_MS) return photo
      const answer = await fetchPhoto(url, etag).catch(() => null)
      if (!answer) return photo
      if (answer.status === 304) return this.#keep(url, photo, etag)
      if (answer.photo.size > 0) return this.#keep(url, answer.photo, answer.etag)
    }
    const { photo, etag } = await fetchPhoto(url)
    return photo.size > 0 ? this.#keep(url, photo, etag) : null
  }

  /** A full device still shows the photo. */
  async #keep(url: string, photo: Blob, etag: string | null): Promise<Blob> {
    await this.#store.put(url, photo, etag).catch(() => {})
    return photo
  }
}

export const avatarCacheProvider = provider(() => new AvatarCache())
