import { Observable } from '../events/Observable.ts'
import { routeOf } from './routeOf.ts'

const MARK = '#!/'
/** In milliseconds, the longest that the browser takes for a step back. */
const BACK_TIME = 300

/** The page's route, which stands after "#!/" in its address, and the ways of changing it. */
export class RouteHistory extends Observable {
  /** Asked at each move to another route, before anybody hears of it. Its promise tells whether the page may go. */
  holdBack: (() => Promise<boolean> | undefined) | undefined
  /** The routes that this page has seen, by their place in the browser's history. */
  private readonly routes: string[] = []
  private readonly page: Window
  private place = 0
  /** The address as it was last heard of. */
  private here: { hash: string; state: unknown; index?: number } = { hash: '', state: null }
  /** Of a move that was held back: the user is being asked, or has agreed, so that the next one passes. */
  private leaving: 'asked' | 'agreed' | 'refused' | undefined
  /** Where the page stands that a question holds. */
  private heldPlace = 0
  /** A replacement of the address that waits for the answer. */
  private heldReplacement: { hash: string; state: object } | undefined
  /** A step back is under way, for no longer than this. */
  private backUntil = 0
  /** What the entry is to hold that takes the place of the current one, until the page has moved there. */
  private replacement: object | undefined
  /** The newest step within a page. */
  private step: { place: number; takeBack: () => boolean } | undefined
  /** What Back could undo on a page that is being left. */
  private leftStep: (() => boolean) | undefined

  constructor(page: Window) {
    super()
    this.page = page
    // Modules that use the router are also loaded where there is no page.
    if (!page) return
    this.place = this.notedPlace ?? 0
    this.notePlace()
    page.addEventListener('popstate', () => {
      this.backUntil = 0
      if (!this.hasReturned() && !this.isStepTaken() && !this.isHeldBack()) this.follow()
    })
  }

  /** There is an earlier route to go back to. */
  get hasHistory(): boolean {
    return this.place > (this.isStep ? 1 : 0)
  }

  /** The current route without its leading "/". */
  get route(): string {
    return this.page.location.hash.replace(/^#!?\/?/, '')
  }

  navigate(path: string): void {
    this.page.location.hash = toHash(path)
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
    if (new URL(hash, location.href).hash === location.hash) return
    const staysStep = this.isStep && routeOf(hash) === routeOf(location.hash)
    this.replacement = staysStep ? { isStep: true, ...state } : state
    location.replace(hash)
  }

  /** Two wishes at the same time, such as of a double press on Exit, lead one page back. */
  back(): void {
    if (performance.now() < this.backUntil) return
    this.backUntil = performance.now() + BACK_TIME
    this.page.history.back()
  }

  /** Goes back to another route, whatever Back would undo within the page. That comes back where the user stays. */
  leave(): void {
    if (this.isStep) this.leftStep = this.step?.takeBack
    this.step = undefined
    this.back()
  }

  /**
   * Lets Back undo something within the page, such as details that have taken the place of their list. `takeBack` tells
   * whether there was still something to undo; if not, Back goes on. The address stays as it is.
   */
  addStep(takeBack: () => boolean): void {
    if (!this.isStep) {
      this.place++
      this.page.history.pushState({ isStep: true }, '')
      this.notePlace()
    }
    this.step = { place: this.place, takeBack }
  }

  /** The route that many places away, such as -1 for the one before. */
  getHistoryEntry(offset: number): string | undefined {
    // A step within the page lies above the page's own place.
    const from = offset < 0 && this.isStep ? this.place - 1 : this.place
    return this.routes[from + offset]
  }

  /** Brings the page in step with the address, also when the address hasn't changed. */
  update(_steps?: number): void {
    this.page.dispatchEvent(new HashChangeEvent('hashchange'))
    this.trigger('change')
  }

  /** The browser also comes to a step's place again by Forward or a reload, when there is nothing left to undo. */
  private get isStep(): boolean {
    return (this.here.state as { isStep?: boolean } | null)?.isStep === true
  }

  private isStepTaken(): boolean {
    const { here, page, place, step, notedPlace } = this
    if (!this.isStep || notedPlace !== place - 1) return false
    if (routeOf(page.location.hash) !== routeOf(here.hash)) return false
    this.step = undefined
    this.place = notedPlace
    // What the page has noted in its address since the step still holds.
    page.history.replaceState(page.history.state, '', here.hash)
    this.notePlace()
    if (step?.place !== place || !step.takeBack()) this.back()
    return true
  }

  private follow(): void {
    // What a page that was left could undo has gone with it.
    if (routeOf(this.page.location.hash) !== routeOf(this.here.hash)) this.step = this.leftStep = undefined
    this.place = this.notedPlace ?? this.unnotedPlace
    this.notePlace(this.replacement)
    this.replacement = undefined
    this.trigger('change')
  }

  private isHeldBack(): boolean {
    const { here, page, replacement } = this
    const isRenamed = replacement !== undefined && 'savedFrom' in replacement
    if (isRenamed || routeOf(page.location.hash) === routeOf(here.hash)) return false
    if (this.leaving === 'agreed') {
      this.leaving = undefined
      return false
    }
    if (!this.leaving) {
      const question = this.holdBack?.()
      if (!question) return false
      this.leaving = 'asked'
      this.heldPlace = this.place
      void question.then(
        (isAgreed) => this.endQuestion(isAgreed),
        (fault) => {
          // Or no later move would be asked about, and nobody could leave.
          this.endQuestion(false)
          throw fault
        },
      )
    }
    // A move can't be refused, only hidden from the page and taken back.
    this.heldReplacement = replacement && { hash: page.location.hash, state: replacement }
    this.replacement = undefined
    if (replacement) page.history.replaceState(here.state, '', here.hash)
    else {
      const goal = this.notedPlace ?? this.unnotedPlace
      page.history.replaceState({ ...page.history.state, routePlace: goal }, '')
      page.history.pushState(here.state, '', here.hash)
      this.place = goal + 1
      this.notePlace()
    }
    return true
  }

  private endQuestion(isAgreed: boolean): void {
    const { heldPlace, heldReplacement, page, place } = this
    this.leaving = isAgreed ? 'agreed' : undefined
    if (isAgreed && heldReplacement) this.replaceHash(heldReplacement.hash, heldReplacement.state)
    else if (isAgreed) this.back()
    else if (place > heldPlace) {
      // What was refused would lie between the page and the one before it, and the next Back lead there.
      this.leaving = 'refused'
      page.history.go(heldPlace - place)
    } else this.restoreStep()
  }

  private restoreStep(): void {
    if (this.leftStep) this.addStep(this.leftStep)
    this.leftStep = undefined
  }

  /** The page stands again where it stood before a move that its user has refused. */
  private hasReturned(): boolean {
    const { here, leaving, page } = this
    if (leaving !== 'refused') return false
    this.leaving = undefined
    if (routeOf(page.location.hash) !== routeOf(here.hash)) return false
    this.place = this.heldPlace
    page.history.replaceState(here.state, '', here.hash)
    this.notePlace()
    this.restoreStep()
    return true
  }

  private get notedPlace(): number | undefined {
    return this.page.history.state?.routePlace
  }

  private notePlace(state?: object): void {
    this.routes[this.place] = this.route
    this.page.history.replaceState({ ...this.page.history.state, ...state, routePlace: this.place }, '')
    this.here = { hash: this.page.location.hash, state: this.page.history.state, index: this.entryIndex }
  }

  /** A new entry has no note yet, and neither has one that was left before there was a router. */
  private get unnotedPlace(): number {
    const steps = (this.entryIndex ?? 0) - (this.here.index ?? 0)
    return this.place + (this.replacement ? 0 : steps || 1)
  }

  /** Older browsers don't tell. */
  private get entryIndex(): number | undefined {
    return this.page.navigation?.currentEntry?.index
  }
}

/** Callers write paths with "/", with "#/" or bare. */
const toHash = (path: string) => MARK + path.replace(/^#?!?\/?/, '')

export const AppRouter = new RouteHistory(globalThis.window)
