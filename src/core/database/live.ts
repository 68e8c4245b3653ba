import { liveQuery } from 'dexie'
import { HOUR } from '@/core/time'
import type { Query } from './query'
import type { Row, Stored } from './stored'

/**
 * Delivers what `read` finds: immediately, after every committed change of what it read, also by another tab or the
 * service worker, and once an hour. `read` may wait for the database only.
 */
export function watchDatabase<R>(
  read: () => Promise<R>,
  deliver: (result: R) => void,
  signal: AbortSignal,
  failed: (error: unknown) => void = error => console.error('[database]', error),
): void {
  if (signal.aborted) return
  const subscribe = () => liveQuery(async () => await read()).subscribe(deliver, failed)
  let subscription = subscribe()
  // Until its next delivery a live query remembers the key of every record that is stored. If none comes, its memory
  // would only grow.
  const renewing = setInterval(() => {
    subscription.unsubscribe()
    subscription = subscribe()
  }, HOUR)
  const end = () => {
    clearInterval(renewing)
    subscription.unsubscribe()
  }
  signal.addEventListener('abort', end, { once: true })
}

export function watchQuery<T extends Row>(
  query: Query<T>,
  deliver: (records: Stored<T>[]) => void,
  signal: AbortSignal,
  failed?: (error: unknown) => void,
): void {
  watchDatabase(() => query.all(), deliver, signal, failed)
}

/** One watch for all who want the same result: it begins with the first of them and ends with the last. */
export function sharedWatch<R>(read: () => Promise<R>) {
  const listeners = new Set<(result: R) => void>()
  let watching: AbortController | null = null
  let latest: { result: R } | null = null
  return (deliver: (result: R) => void, signal: AbortSignal): void => {
    if (signal.aborted) return
    listeners.add(deliver)
    if (latest) deliver(latest.result)
    if (!watching) {
      watching = new AbortController()
      const tellAll = (result: R) => {
        latest = { result }
        for (const each of listeners) each(result)
      }
      watchDatabase(read, tellAll, watching.signal)
    }
    signal.addEventListener('abort', () => {
      listeners.delete(deliver)
      if (listeners.size > 0) return
      watching?.abort()
      watching = latest = null
    })
  }
}
