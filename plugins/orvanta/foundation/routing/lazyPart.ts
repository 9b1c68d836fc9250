import { type ComponentType, lazy } from 'react'
import { isAnswering } from '../rest/isAnswering.ts'

const PAUSE = 3000
/** How often a piece may fail though the school answers. After an update it may have gone for good. */
const TRIES = 3
/** What browsers and the build's own loader say of a piece of code that hasn't come. */
const LOST_ON_ITS_WAY = /dynamically imported module|module script failed|preload CSS/i

export const wasLostOnItsWay = (error: unknown): boolean => LOST_ON_ITS_WAY.test(String(error))

/**
 * A part of a page in a piece of code of its own. While the school can't be reached it waits, in its place, and the page
 * goes on; React alone would take the whole page away, and never ask for the piece again.
 */
// biome-ignore lint/suspicious/noExplicitAny: as React's own
export function lazyPart<Part extends ComponentType<any>>(load: () => Promise<{ default: Part }>) {
  return lazy(() => untilLoaded(load))
}

export async function untilLoaded<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  for (let tries = 1; ; tries++) {
    try {
      return await load()
    } catch (error) {
      if (!wasLostOnItsWay(error) || tries === TRIES) throw error
    }
    while (!(await isAnswering(PAUSE))) await new Promise((resolve) => setTimeout(resolve, PAUSE))
  }
}
