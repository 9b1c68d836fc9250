import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { isSame, type Place, placeIn, planStep, toRoute } from './steps.ts'

/** Keeps the class page's steps in the browser's history, and its place in the address. */
export class PageSteps {
  private readonly write: (change: () => void) => void
  private readonly isThere: (node: string) => boolean
  /** Where the user has last come to with nothing left unsaved. */
  private last: Place | undefined

  /** `write` changes the address without the page following it. */
  constructor(write: (change: () => void) => void, isThere: (node: string) => boolean) {
    this.write = write
    this.isThere = isThere
  }

  get now(): Place {
    return placeIn(location.hash)
  }

  /** The page shows already what the address names, for example after `undo`. */
  get isShown(): boolean {
    return isSame(this.now, this.last)
  }

  goTo(place: Place): void {
    if (!isOnClassPage()) return
    const { now } = this
    // Whoever goes back to something that is gone would come back to it for ever.
    const from: Place = now.node && !this.isThere(now.node) ? { node: '', part: '' } : now
    const step = planStep(from, place, placeAt(-1))
    this.last = place
    if (step === 'back') AppRouter.leave()
    else if (step === 'replace') this.replace(place)
    else if (step === 'push') this.write(() => AppRouter.navigate(toRoute(place)))
  }

  replace(place: Place): void {
    this.write(() => AppRouter.replace(toRoute(place)))
  }

  /** The user has gone back or forward, but stays for what is unsaved. */
  undo(): void {
    const { last } = this
    if (!last || isSame(last, this.now)) return
    if (isSame(last, placeAt(-1))) AppRouter.leave()
    else if (isSame(last, placeAt(1))) AppRouter.forward()
    else this.write(() => AppRouter.navigate(toRoute(last)))
  }
}

/** Where that step of the browser's history leads, if it stays on the class page. */
function placeAt(offset: number): Place | undefined {
  const route = AppRouter.getHistoryEntry(offset)
  return route && isOnClassPage(route) ? placeIn(route) : undefined
}

export const isOnClassPage = (route = AppRouter.route) => /^class\b/.test(route)
