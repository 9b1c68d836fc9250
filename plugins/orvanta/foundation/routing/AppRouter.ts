import { Observable } from '../events/Observable.ts'

const MARK = '#!/'

/** The page's route, which stands after "#!/" in its address, and the ways of changing it. */
export class RouteHistory extends Observable {
  /** The routes that this page has seen, by their place in the browser's history. */
  private readonly routes: string[] = []
  private readonly page: Window
  private place: number
  /** What the entry is to hold that takes the place of the current one, until the page has moved there. */
  private replacement: object | undefined

  constructor(page: Window) {
    super()
    this.page = page
    this.place = this.notedPlace ?? 0
    this.notePlace()
    page.addEventListener('popstate', () => this.follow())
  }

  /** There is an earlier route to go back to. */
  get hasHistory(): boolean {
    return this.place > 0
  }

  /** The current route without its leading "/". */
  get route(): string {
    return this.page.location.hash.replace(/^#!?\/?/, '')
  }

  navigate(path: string): void {
    this.page.location.hash = toHash(path)
  }

  /** Older callers also tell that they mean to replace; `state` is kept in the browser's history. */
  replace(path: string, _isReplacing?: boolean, state: object = {}): void {
    if (toHash(path) === this.page.location.hash) return
    this.replacement = state
    this.page.location.replace(toHash(path))
  }

  back(): void {
    this.page.history.back()
  }

  /** The route that many places away, such as -1 for the one before. */
  getHistoryEntry(offset: number): string | undefined {
    return this.routes[this.place + offset]
  }

  /** Brings the page in step with the address, also when the address hasn't changed. */
  update(_steps?: number): void {
    this.page.dispatchEvent(new HashChangeEvent('hashchange'))
    this.trigger('change')
  }

  private follow(): void {
    this.place = this.notedPlace ?? this.place + (this.replacement ? 0 : 1)
    this.notePlace(this.replacement)
    this.replacement = undefined
    this.trigger('change')
  }

  private get notedPlace(): number | undefined {
    return this.page.history.state?.routePlace
  }

  private notePlace(state?: object): void {
    this.routes[this.place] = this.route
    this.page.history.replaceState({ ...this.page.history.state, ...state, routePlace: this.place }, '')
  }
}

/** Callers write paths with "/", with "#/" or bare. */
const toHash = (path: string) => MARK + path.replace(/^#?!?\/?/, '')

export const AppRouter = new RouteHistory(window)
