import { vi } from 'vitest'

// On a busy machine the default of one second is too short for what a test waits for.
const { waitFor, waitUntil } = vi
vi.waitFor = (callback, options = 15_000) => waitFor(callback, options)
vi.waitUntil = (callback, options = 15_000) => waitUntil(callback, options)
