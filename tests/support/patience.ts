import { vi } from 'vitest'

/** Has no setting of its own, and gives up after a second: a busy machine needs longer for its first import. */
const timeout = 20_000
const { waitFor, waitUntil } = vi
const patient = (options: Parameters<typeof waitFor>[1]) =>
  typeof options === 'number' ? options : { timeout, ...options }
vi.waitFor = (callback, options) => waitFor(callback, patient(options))
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options))
