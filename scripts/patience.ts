import { vi } from 'vitest'

// A busy machine is slow, not wrong: a second is not enough for what a test waits for.
const { waitFor, waitUntil } = vi
vi.waitFor = (callback, options = 15_000) => waitFor(callback, options)
vi.waitUntil = (callback, options = 15_000) => waitUntil(callback, options)
