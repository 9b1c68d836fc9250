import { Observable } from '../events/Observable.ts'
import { OwnPlace } from './OwnPlace.ts'
import { routeOf } from './routeOf.ts'

const MARK = '#!/'
/** In milliseconds, the longest that a busy browser takes for a step back. */
const BACK_TIME = 2000

/**
 * The page's route, which stands after "#!/" in its address, and the ways of changing it. It tells of "change", and of
 * "stay" when somebody who was asked doesn't go after all.
 */
export class RouteHistory extends Observable {
  /** Asked at each move to another route, before anybody hears of it. Its promise tells whether the page may go. */
  holdBack: (() => Promise<boolean> | undefined) | undefined
  /** Counts the pages that were left. One that gets an address of its own by its first save stays the same. */
  pagesLeft = 0
  private readonly page: Window
  private readonly own: OwnPlace
  /** Of a move that was held back: the user is being asked, or has agreed, so that the next one passes. */
  private leaving: 'asked' | 'agreed' | undefined
  /** The move that waits for the answer: to a place, or a replacement of the address. */
  private heldMove: number | { hash: string; state: object } = 0
  /** A step back is under way, for no longer than this. */
  private backUntil = 0
  /** What the entry is to hold that takes the place of the current one, until the page has moved there. */
  private replacement: object | undefined
  /** Each closes something that lies over the page, such as a dialog; the newest last. */
  private readonly covers = new Set<() => void>()
  /** The steps within the page, the newest last. The browser's history has one place for them all. */
  private steps: { place: number; takeBack: () => boolean }[] = []

  constructor(page: Window) {
    super()
    this.page = page
    this.own = new OwnPlace(page)
    // Modules that use the router are also loaded where there is no page.
    if (!page) return
    this.own.unmask()
    this.own.moveTo(this.own.noted ?? 0)
    page.addEventListener('popstate', () => {
      const isWished = performance.now() < this.backUntil
      // A page that has only got another address is still on its way back.
      if (!this.replacement) this.backUntil = 0
      const wasHidden = this.own.unmask()
      if (this.own.hasReturned()) this.goOn()
      else {
        const isTaken = (!isWished && this.isCoverTaken()) || this.isStepTaken() || this.isHeldBack()
        if (isTaken) return
        this.follow()
        // To the browser, a place that was hidden under the page's own address is no other one.
        if (wasHidden) page.dispatchEvent(new Event('hashchange'))
      }
    })
  }

  /** There is an earlier route to go back to. */
  get hasHistory(): boolean {
    return this.own.number > (this.isStep ? 1 : 0)
  }

  /** The current route without its leading "/". */
  get route(): string {
    return this.own.shownRoute
  }

  navigate(path: string): void {
    this.own.whenThere(() => {
      this.page.location.hash = toHash(path)
    })
  }

  /**
   * Older callers also tell that they mean to replace; `state` is kept in the browser's history. One with `savedFrom`
   * says that the page stays, and that what it shows has got an address of its own by its first save.
   */
  replace(path: string, _isReplacing?: boolean, state: object = {}): void {
    this.replaceHash(toHash(path), state)
  }

  /** Puts a hash as it is into the address, in the place of the current one. */
  replaceHash(hash: string, state: object = {}): void {
    const { location } = this.page
    // The address escapes what a hash can't hold. An unchanged one would never tell that the page has moved.
    const address = new URL(hash, location.href)
    if (address.hash === location.hash) return
    const isSameRoute = routeOf(hash) === routeOf(location.hash)
    if (this.own.isReturning && isSameRoute) this.own.rename(address.hash)
    else if (this.own.isReturning) this.own.whenThere(() => this.replaceHash(hash, state))
    else if (this.isStep && !isSameRoute && !('savedFrom' in state)) {
      // If only these made room for the other page, Back would come to this one again.
      this.steps = []
      this.own.stepDown()
      this.own.whenThere(() => this.replaceHash(hash, state))
    } else {
      this.replacement = this.isStep ? { isStep: true, ...state } : state
      location.replace(hash)
    }
  }

  /** Two wishes at the same time, such as of a double press on Exit, lead one page back. */
  back(): void {
    this.own.whenThere(() => this.goBack(1))
  }

  /** Goes back to the page or place before, whatever Back would undo within this one. */
  leave(): void {
    this.own.whenThere(() => this.goBack(this.isStep ? 2 : 1))
  }

  forward(): void {
    this.page.history.forward()
  }

  /**
   * Lets Back undo something within the page, such as details that have taken the place of their list on a small screen.
   * `takeBack` tells whether there was still something to undo; if not, Back goes on. The address stays as it is.
   */
  addStep(takeBack: () => boolean): void {
    if (this.isStep) this.steps.push({ place: this.own.number, takeBack })
    else
      this.own.whenThere(() => {
        this.page.history.pushState({ isStep: true }, '')
        this.own.moveTo(this.own.number + 1)
        this.steps.push({ place: this.own.number, takeBack })
      })
  }

  /**
   * Lets the browser's Back close what lies over the page, in place of leaving that. What stays, since it asks first or has
   * only closed a part of itself, hears the next Back too, until the function that this gives back has ended it.
   */
  addCover(close: () => void): () => void {
    this.covers.add(close)
    // In a tab of its own the page has no earlier place, and Back would leave the school's site.
    if (this.own.number === 0) this.addStep(() => false)
    return () => void this.covers.delete(close)
  }

  /** The route that many places away, such as -1 for the one before. */
  getHistoryEntry(offset: number): string | undefined {
    // A step within the page lies one place above it.
    const from = offset < 0 && this.isStep ? this.own.number - 1 : this.own.number
    return this.own.routes[from + offset]
  }

  /** Brings the page in step with the address, also when the address hasn't changed. */
  update(_steps?: number): void {
    this.page.dispatchEvent(new HashChangeEvent('hashchange'))
    this.trigger('change')
  }

  /**
   * The page stands one place above its first one, so that Back comes to the page again. The browser also leads there by Forward or a
   * reload, when there is nothing left to undo.
   */
  get isStep(): boolean {
    return (this.own.entry.state as { isStep?: boolean } | null)?.isStep === true
  }

  private goBack(steps: number): void {
    if (performance.now() < this.backUntil) return
    this.backUntil = performance.now() + BACK_TIME
    this.page.history.go(-steps)
  }

  private isCoverTaken(): boolean {
    const { covers, leaving, own } = this
    const close = [...covers].at(-1)
    if (!close || leaving || own.noted === undefined || own.noted >= own.number) return false
    own.comeBack(own.noted)
    close()
    return true
  }

  private isStepTaken(): boolean {
    const { own, page, steps } = this
    const { noted, number } = own
    const { state } = page.history
    if (!this.isStep || noted !== number - 1) return false
    const hasStep = () => steps.at(-1)?.place === number
    let isUndone = false
    while (!isUndone && hasStep()) isUndone = steps.pop()!.takeBack()
    if (hasStep()) {
      own.comeBack(noted)
      return true
    }
    own.keepAddress(state)
    own.moveTo(noted)
    if (!isUndone) this.back()
    else this.goOn()
    return true
  }

  private follow(): void {
    // What a page that was left could undo has gone with it.
    if (!this.staysOnPage) {
      this.steps = []
      this.pagesLeft++
    }
    this.own.forgetWishes()
    this.own.moveTo(this.own.noted ?? (this.replacement ? this.own.number : this.own.shown), this.replacement)
    this.replacement = undefined
    this.trigger('change')
  }

  private get staysOnPage(): boolean {
    const { own, page, replacement } = this
    const isRenamed = replacement !== undefined && 'savedFrom' in replacement
    return isRenamed || routeOf(page.location.hash) === routeOf(own.entry.hash)
  }

  private isHeldBack(): boolean {
    const { own, page, replacement } = this
    if (this.staysOnPage) return false
    if (this.leaving === 'agreed') {
      this.leaving = undefined
      return false
    }
    if (!this.leaving) {
      const question = this.holdBack?.()
      if (!question) return false
      this.leaving = 'asked'
      void question.then(
        (isAgreed) => this.endQuestion(isAgreed),
        (fault) => {
          // Or no later move would be asked about, and nobody could leave.
          this.endQuestion(false)
          throw fault
        },
      )
    }
    if (replacement) {
      this.heldMove = { hash: page.location.hash, state: replacement }
      this.replacement = undefined
      own.keepAddress(own.entry.state)
    } else {
      this.heldMove = own.shown
      own.comeBack(this.heldMove)
    }
    return true
  }

  private endQuestion(isAgreed: boolean): void {
    this.leaving = isAgreed ? 'agreed' : undefined
    if (!isAgreed) this.trigger('stay')
    this.goOn()
  }

  /** The way is counted from the page's own place. */
  private goOn(): void {
    const { heldMove, leaving, own, page } = this
    if (own.isReturning || leaving !== 'agreed') return
    if (typeof heldMove !== 'number') this.replaceHash(heldMove.hash, heldMove.state)
    else if (heldMove !== own.number) page.history.go(heldMove - own.number)
    // It has come there by itself, and zero steps would load the page again.
    else this.leaving = undefined
  }
}

/** Callers write paths with "/", with "#/" or bare. */
const toHash = (path: string) => MARK + path.replace(/^#?!?\/?/, '')

export const AppRouter = new RouteHistory(globalThis.window)
