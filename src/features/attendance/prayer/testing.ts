import { vi } from 'vitest'

/** Node.js lacks `sessionStorage`. As after a reload, new notifiers find what earlier ones have stored. */
export function stubSessionStorage(): void {
  const kept = new Map<string, string>()
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
  })
}
