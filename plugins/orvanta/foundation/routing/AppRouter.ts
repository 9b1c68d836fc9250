import { Observable } from '../events/Observable.ts'

const MARK = '#!/'

/** The page's route, which stands after "#!/" in its address, and the ways of changing it. */
export class RouteHistory extends Observable {
  /** The routes that this page has seen, by their place in the browser's history. */
  private readonly routes: string[] = []
  private readonly page: Window
  private place: number
  private isReplacing = false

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

  navigate(path: string): void {
    this.page.location.hash = toHash(path)
  }

  replace(path: string): void {
    if (toHash(path) === this.page.location.hash) return
    this.isReplacing = true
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
    this.place = this.notedPlace ?? this.place + (this.isReplacing ? 0 : 1)
    this.isReplacing = false
    this.notePlace()
    this.trigger('change')
  }

  private get notedPlace(): number | undefined {
    return this.page.history.state?.routePlace
  }

  private notePlace(): void {
    this.routes[this.place] = this.page.location.hash.replace(/^#!?\/?/, '')
    this.page.history.replaceState({ ...this.page.history.state, routePlace: this.place }, '')
  }
}

/** Callers write paths with "/", with "#/" or bare. */
const toHash = (path: string) => MARK + path.replace(/^#?!?\/?/, '')

export const AppRouter = new RouteHistory(window)
