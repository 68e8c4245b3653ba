import { useState } from 'react'

export const PAGE = 15

export interface FoundRows<T> {
  readonly rows: readonly T[]
  readonly foundCount: number
  readonly showMore: () => void
}

/** The first 15 that were found, and 15 more each time. Another filter begins anew. */
export function useFoundRows<T>(found: readonly T[], filter: unknown): FoundRows<T> {
  const [shown, setShown] = useState({ filter, count: PAGE })
  if (shown.filter !== filter) setShown({ filter, count: PAGE })
  return {
    rows: found.slice(0, shown.count),
    foundCount: found.length,
    showMore: () => setShown({ filter, count: shown.count + PAGE }),
  }
}
