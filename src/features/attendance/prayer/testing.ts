import { vi } from 'vitest'

/** Node.js lacks `localStorage`. As after a reload, new notifiers find what earlier ones have stored. */
export function stubLocalStorage(): void {
  const kept = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
  })
}
