import { vi } from 'vitest'

type Note = (entries: { target: Element; isIntersecting: boolean }[]) => void

/** Tells a page what has come into its view or left it, in place of the browser, until the test gives the globals back. */
export function steerView(): Note {
  let tell: Note
  class Observer {
    constructor(callback: Note) {
      tell = callback
    }
    observe() {}
    unobserve() {}
  }
  vi.stubGlobal('IntersectionObserver', Observer)
  return (entries) => tell(entries)
}
