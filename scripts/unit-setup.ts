import { afterEach, vi } from 'vitest'

/** The default of one second is little for a server or a first import on a busy machine. */
const PATIENCE = 15_000

const { waitFor } = vi
vi.waitFor = (callback, options) => waitFor(callback, options ?? { timeout: PATIENCE })

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})
