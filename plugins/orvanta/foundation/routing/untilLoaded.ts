import { isAnswering } from '../rest/isAnswering.ts'
import { PageNotices } from '../rest/PageNotices.ts'
import { untilAnswering } from '../rest/untilAnswering.ts'

/** How often a piece may fail though the school answers. After an update it may have gone for good. */
const TRIES = 5
/** What browsers and the build's own loader say of a piece of code that hasn't come. */
const LOST_ON_ITS_WAY = /dynamically imported module|module script failed|preload CSS/i

export const wasLostOnItsWay = (error: unknown): boolean => LOST_ON_ITS_WAY.test(String(error))

/** Fetches a piece of code, and again when the network has lost it and is back. In the built page, every `import()` does. */
export async function untilLoaded<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  for (let tries = 1; ; tries++) {
    try {
      return await load()
    } catch (error) {
      if (!wasLostOnItsWay(error) || tries === TRIES) throw error
      // Nothing can say yet that the page waits, or there is no school behind a page from a file to come back.
      const canWait = PageNotices.showTrying && location.protocol !== 'file:'
      if (!canWait && !(await isAnswering())) throw error
    }
    await untilAnswering()
  }
}
