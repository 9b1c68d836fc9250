import { setTimeout as ofProcess } from 'node:timers'
import { afterEach, vi } from 'vitest'

/** The default of one second is little for a server or a first import on a busy machine. */
const PATIENCE = 15_000

const { waitFor } = vi
vi.waitFor = (callback, options) => waitFor(callback, options ?? { timeout: PATIENCE })

/** Only closing ends it for good: a page that tries again and again to reach its school would keep the run from ending. */
const { happyDOM: page } = globalThis as { happyDOM?: { abort(): Promise<void>; close(): Promise<void> } }
if (page)
  page.abort = () => {
    // A server that a test has run in its page may still be at work, and lets go of each timer. A closed page gives it none.
    const never = { unref: () => never }
    if (setTimeout !== ofProcess) Object.assign(globalThis, { setTimeout: () => never, setInterval: () => never })
    return page.close()
  }

/** What nothing is laid out in neither scrolls nor moves, and some pages of tests lack the words for it. */
const { Element: Drawn } = globalThis
if (Drawn) {
  Drawn.prototype.scrollIntoView ??= () => {}
  Drawn.prototype.scrollTo ??= () => {}
  Drawn.prototype.animate ??= () => ({ cancel() {} }) as Animation
}
performance.getEntriesByType ??= () => []

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})
