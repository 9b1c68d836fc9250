import { isAnswering } from '../rest/isAnswering.ts'
import { wasLostOnItsWay } from './untilLoaded.ts'

const PAUSE = 3000
/** What a fresh page doesn't mend either isn't tried again at once. */
const LEAST_STAY = 60_000
const RELOADED_AT = 'reloaded-at'

/**
 * Loads the page again once the school can be reached, if a piece of code was lost on its way and nothing would be lost
 * with the page. Gives back the function that gives it up.
 */
export function reloadWhenBack(error: unknown): (() => void) | undefined {
  if (!wasLostOnItsWay(error)) return undefined
  let isGivenUp = false
  const timer = setInterval(async () => {
    // Somebody may have set the clock back since.
    const isFresh = Math.abs(Date.now() - Number(sessionStorage.getItem(RELOADED_AT))) < LEAST_STAY
    if (isFresh || !(await isAnswering(PAUSE)) || isGivenUp) return
    const hasUnsaved = !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
    if (hasUnsaved) return
    sessionStorage.setItem(RELOADED_AT, String(Date.now()))
    location.reload()
  }, PAUSE)
  return () => {
    isGivenUp = true
    clearInterval(timer)
  }
}
