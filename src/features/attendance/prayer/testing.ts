import { vi } from 'vitest'

/** A tab's own store, which Node.js lacks. It outlives a reload: notifiers that are made anew find it. */
export function stubSessionStorage(): void {
  const kept = new Map<string, string>()
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
  })
}
