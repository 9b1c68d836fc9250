import { Observable } from '../events/Observable.ts'
import { routeOf } from './routeOf.ts'

const MARK = '#!/'
/** In milliseconds, the longest that a busy browser takes for a step back. */
const BACK_TIME = 2000
/** In milliseconds, after which a way back to the page's own place is first begun again. */
const RETURN_TIME = 1000

/** The page's route, which stands after "#!/" in its address, and the ways of changing it. */
export class RouteHistory extends Observable {
  /** Asked at each move to another route, before anybody hears of it. Its promise tells whether the page may go. */
  holdBack: (() => Promise<boolean> | undefined) | undefined
  /** Counts the pages that were left. One that gets an address of its own by its first save stays the same. */
  pagesLeft = 0
  /** The routes that this page has seen, by their place in the browser's history. */
  private readonly routes: string[] = []
  private readonly page: Window
  private place = 0
  /** The address as it was last heard of. */
  private here: { hash: string; state: unknown; index?: number } = { hash: '', state: null }
  /** Of a move that was held back: the user is being asked, or has agreed, so that the next one passes. */
  private leaving: 'asked' | 'agreed' | undefined
  /** The move that waits for the answer: to a place, or a replacement of the address. */
  private heldMove: number | { hash: string; state: object } = 0
  /** The browser is on its way back to the page's own place. */
  private isReturning = false
  private nextTry: ReturnType<typeof setTimeout> | undefined
  /** What the page has wished for meanwhile, such as the address of its first save. */
  private wishes: (() => void)[] = []
  /** A step back is under way, for no longer than this. */
  private backUntil = 0
  /** What the entry is to hold that takes the place of the current one, until the page has moved there. */
  private replacement: object | undefined
  /** Closes what lies over the page, such as a dialog; the newest last. */
  private readonly covers = new Set<() => void>()
  /** The steps within the page, the newest last. The browser's history has one place for them all. */
  private steps: { place: number; takeBack: () => boolean }[] = []

  constructor(page: Window) {
    super()
    this.page = page
    // Modules that use the router are also loaded where there is no page.
    if (!page) return
    this.unmask()
    this.place = this.notedPlace ?? 0
    this.notePlace()
    page.addEventListener('popstate', () => {
      const isWished = performance.now() < this.backUntil
      // A page that has only got another address is still on its way back.
      if (!this.replacement) this.backUntil = 0
      this.unmask()
      if (this.hasReturned() || (!isWished && this.isCoverTaken())) return
      if (!this.isStepTaken() && !this.isHeldBack()) this.follow()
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
    this.whenHome(() => {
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
    if (this.isReturning && isSameRoute) {
      this.page.history.replaceState(this.page.history.state, '', address)
      this.here = { ...this.here, hash: address.hash }
    } else if (this.isReturning) this.wishes.push(() => this.replaceHash(hash, state))
    else if (this.isStep && !isSameRoute && !('savedFrom' in state)) {
      this.wishes.push(() => this.replaceHash(hash, state))
      this.leaveSteps()
    } else {
      this.replacement = this.isStep ? { isStep: true, ...state } : state
      location.replace(hash)
    }
  }

  /** Two wishes at the same time, such as of a double press on Exit, lead one page back. */
  back(): void {
    this.whenHome(() => this.goBack(1))
  }

  /** Goes back to the page or place before, whatever Back would undo within this one. */
  leave(): void {
    this.whenHome(() => this.goBack(this.isStep ? 2 : 1))
  }

  forward(): void {
    this.page.history.forward()
  }

  /**
   * Lets Back undo something within the page, such as details that have taken the place of their list on a small screen.
   * `takeBack` tells whether there was still something to undo; if not, Back goes on. The address stays as it is.
   */
  addStep(takeBack: () => boolean): void {
    if (this.isStep) this.steps.push({ place: this.place, takeBack })
    else
      this.whenHome(() => {
        this.place++
        this.page.history.pushState({ isStep: true }, '')
        this.notePlace()
        this.steps.push({ place: this.place, takeBack })
      })
  }

  /** Lets the browser's Back close what lies over the page, in place of leaving that. Gives back what ends this. */
  addCover(close: () => void): () => void {
    this.covers.add(close)
    return () => void this.covers.delete(close)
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

  /**
   * The page stands above its own place, so that Back comes to the page again. The browser also leads there by Forward or a
   * reload, when there is nothing left to undo.
   */
  get isStep(): boolean {
    return (this.here.state as { isStep?: boolean } | null)?.isStep === true
  }

  private goBack(steps: number): void {
    if (performance.now() < this.backUntil) return
    this.backUntil = performance.now() + BACK_TIME
    this.page.history.go(-steps)
  }

  /** Back to the page's own place: another page is to replace that, or Back would come to this one again. */
  private leaveSteps(): void {
    const { hash, index } = this.here
    this.steps = []
    this.place--
    this.here = { hash, state: null, index: index === undefined ? undefined : index - 1 }
    this.isReturning = true
    this.goHome()
  }

  private isCoverTaken(): boolean {
    const { covers, leaving, notedPlace, place } = this
    const close = [...covers].at(-1)
    if (!close || leaving || notedPlace === undefined || notedPlace >= place) return false
    // One that stays open holds nobody.
    covers.delete(close)
    this.comeBack(notedPlace)
    close()
    return true
  }

  private isStepTaken(): boolean {
    const { page, place, notedPlace, steps } = this
    const { state } = page.history
    if (!this.isStep || notedPlace !== place - 1) return false
    const hasStep = () => steps.at(-1)?.place === place
    let isUndone = false
    while (!isUndone && hasStep()) isUndone = steps.pop()!.takeBack()
    if (hasStep()) {
      this.comeBack(notedPlace)
      return true
    }
    this.place = notedPlace
    this.isReturning = false
    // What the page has noted in its address since the step still holds.
    page.history.replaceState(state, '', this.here.hash)
    this.notePlace()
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
    this.isReturning = false
    this.wishes = []
    this.place = this.notedPlace ?? this.unnotedPlace
    this.notePlace(this.replacement)
    this.replacement = undefined
    this.trigger('change')
  }

  private get staysOnPage(): boolean {
    const { here, page, replacement } = this
    const isRenamed = replacement !== undefined && 'savedFrom' in replacement
    return isRenamed || routeOf(page.location.hash) === routeOf(here.hash)
  }

  private isHeldBack(): boolean {
    const { here, page, replacement } = this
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
      page.history.replaceState(here.state, '', here.hash)
    } else {
      this.heldMove = this.notedPlace ?? this.unnotedPlace
      this.comeBack(this.heldMove)
    }
    return true
  }

  /**
   * A move can't be refused, only hidden from the page and taken back. Nothing may be added to the history for that: until
   * the page is touched again, the browser's Back would pass over all of its places, and leave the school's site.
   */
  private comeBack(goal: number): void {
    const { here, page } = this
    const state = { ...page.history.state, routePlace: goal, masked: page.location.href }
    page.history.replaceState(state, '', here.hash)
    this.isReturning = true
    this.goHome()
  }

  /** Back, pressed again at the same moment, can take the place of this move, which then never arrives. */
  private goHome(patience = RETURN_TIME): void {
    clearTimeout(this.nextTry)
    const steps = this.stepsFromHere ?? (this.notedPlace ?? this.place) - this.place
    this.isReturning = steps !== 0
    if (!steps) return
    if (patience === RETURN_TIME || !this.traverseHome()) this.page.history.go(-steps)
    this.nextTry = setTimeout(() => this.isReturning && this.goHome(2 * patience), patience)
  }

  /** The first move may only be slow, and browsers count further steps from where that leads. */
  private traverseHome(): boolean {
    const { navigation } = this.page
    const home = navigation?.entries?.()[this.here.index ?? -1]
    const move = home && navigation.traverseTo?.(home.key)
    // Another press can take the place of this one, too.
    for (const part of [move?.committed, move?.finished]) part?.catch(() => undefined)
    return Boolean(move)
  }

  /** What is wished for on the way back is done from the page's own place. */
  private whenHome(wish: () => void): void {
    if (this.isReturning) this.wishes.push(wish)
    else wish()
  }

  /** Shows where the page has come to, if that was hidden when it was there before. */
  private unmask(): void {
    const { masked, ...state } = this.page.history.state ?? {}
    if (masked) this.page.history.replaceState(state, '', masked)
  }

  private hasReturned(): boolean {
    if (!this.isReturning || this.stepsFromHere || this.notedPlace !== this.place) return false
    this.isReturning = false
    // What the page has noted in its address meanwhile still holds.
    this.page.history.replaceState(this.page.history.state, '', this.here.hash)
    this.notePlace()
    // One of them may begin another way back, which the others wait for again.
    for (const wish of this.wishes.splice(0)) this.whenHome(wish)
    this.goOn()
    return true
  }

  private endQuestion(isAgreed: boolean): void {
    this.leaving = isAgreed ? 'agreed' : undefined
    this.goOn()
  }

  /** The way is counted from the page's own place. */
  private goOn(): void {
    const { heldMove, isReturning, leaving, page } = this
    if (isReturning || leaving !== 'agreed') return
    if (typeof heldMove !== 'number') this.replaceHash(heldMove.hash, heldMove.state)
    else if (heldMove !== this.place) page.history.go(heldMove - this.place)
    // It has come there by itself, and zero steps would load the page again.
    else this.leaving = undefined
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
    return this.place + (this.replacement ? 0 : (this.stepsFromHere ?? 1))
  }

  /** Older browsers don't tell. */
  private get stepsFromHere(): number | undefined {
    const { entryIndex, here } = this
    return entryIndex === undefined || here.index === undefined ? undefined : entryIndex - here.index
  }

  private get entryIndex(): number | undefined {
    return this.page.navigation?.currentEntry?.index
  }
}

/** Callers write paths with "/", with "#/" or bare. */
const toHash = (path: string) => MARK + path.replace(/^#?!?\/?/, '')

export const AppRouter = new RouteHistory(globalThis.window)
