/** In milliseconds, after which a way back is first begun again. */
const RETURN_TIME = 1000

/**
 * The shown page's own place in the browser's history, where each entry notes the number of its place. A move away can't be
 * refused, only hidden from the page and taken back, and what the page wishes for meanwhile waits until it is there again.
 */
export class OwnPlace {
  number = 0
  /** The page's entry as it was last heard of. */
  entry: { hash: string; state: unknown; index?: number } = { hash: '', state: null }
  /** The browser is on its way back. */
  isReturning = false
  /** The routes that have been shown, by their places. */
  readonly routes: string[] = []
  private readonly page: Window
  private nextTry: ReturnType<typeof setTimeout> | undefined
  private wishes: (() => void)[] = []

  constructor(page: Window) {
    this.page = page
  }

  /** What the browser's current entry has noted. A new one has no note yet, and neither has one from before the router. */
  get noted(): number | undefined {
    return this.page.history.state?.routePlace
  }

  /** Where the browser is, which may be another place than the page's own. */
  get shown(): number {
    return this.noted ?? this.number + (this.stepsAway ?? 1)
  }

  get shownRoute(): string {
    return this.page.location.hash.replace(/^#!?\/?/, '')
  }

  /** Makes the browser's current entry the page's own, and adds to what it holds. */
  moveTo(number: number, state?: object): void {
    const { history, location } = this.page
    this.isReturning = false
    this.number = number
    this.routes[number] = this.shownRoute
    history.replaceState({ ...history.state, ...state, routePlace: number }, '')
    this.entry = { hash: location.hash, state: history.state, index: this.currentIndex }
  }

  /** Gives the page another address while the browser is elsewhere. */
  rename(hash: string): void {
    this.entry = { ...this.entry, hash }
    this.keepAddress()
  }

  /** Shows the page's own address at the browser's current entry. */
  keepAddress(state: unknown = this.page.history.state): void {
    this.page.history.replaceState(state, '', this.entry.hash)
  }

  /**
   * Takes back a move to that place. Nothing may be added to the history for it: until the page is touched again, the
   * browser's Back would pass over all of its places, and leave the school's site.
   */
  comeBack(from: number): void {
    const { history, location } = this.page
    this.keepAddress({ ...history.state, routePlace: from, masked: location.href })
    this.goThere()
  }

  /** Makes the place below the page's own, and goes there. */
  stepDown(): void {
    const { hash, index } = this.entry
    this.number--
    this.entry = { hash, state: null, index: index === undefined ? undefined : index - 1 }
    this.goThere()
  }

  /** Shows where the browser has come to, if that was hidden when it was there before, and tells whether it was. */
  unmask(): boolean {
    const { masked, ...state } = this.page.history.state ?? {}
    if (masked) this.page.history.replaceState(state, '', masked)
    return Boolean(masked)
  }

  /** Whether this move has ended a way back. */
  hasReturned(): boolean {
    if (!this.isReturning || this.stepsAway || this.noted !== this.number) return false
    // What the page has noted in its address meanwhile still holds.
    this.keepAddress()
    this.moveTo(this.number)
    // One of them may begin another way back, which the others wait for again.
    for (const wish of this.wishes.splice(0)) this.whenThere(wish)
    return true
  }

  /** Does it from the page's own place. */
  whenThere(wish: () => void): void {
    if (this.isReturning) this.wishes.push(wish)
    else wish()
  }

  forgetWishes(): void {
    this.wishes = []
  }

  /** Back, pressed again at the same moment, can take the place of this move, which then never arrives. */
  private goThere(patience = RETURN_TIME): void {
    clearTimeout(this.nextTry)
    const steps = this.stepsAway ?? (this.noted ?? this.number) - this.number
    this.isReturning = steps !== 0
    if (!steps) return
    if (patience === RETURN_TIME || !this.traverse()) this.page.history.go(-steps)
    this.nextTry = setTimeout(() => this.isReturning && this.goThere(2 * patience), patience)
  }

  /** The first move may only be slow, and browsers count further steps from where that leads. */
  private traverse(): boolean {
    const { navigation } = this.page
    const own = navigation?.entries?.()[this.entry.index ?? -1]
    const move = own && navigation.traverseTo?.(own.key)
    // Another press can take the place of this one, too.
    for (const part of [move?.committed, move?.finished]) part?.catch(() => undefined)
    return Boolean(move)
  }

  /** Older browsers don't tell. */
  private get stepsAway(): number | undefined {
    const { currentIndex, entry } = this
    return currentIndex === undefined || entry.index === undefined ? undefined : currentIndex - entry.index
  }

  private get currentIndex(): number | undefined {
    return this.page.navigation?.currentEntry?.index
  }
}
