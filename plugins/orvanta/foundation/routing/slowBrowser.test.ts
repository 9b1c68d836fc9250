/*
 * Presses random sequences of browser and page buttons against RouteHistory, in a browser whose
 * moves through its history take time, and collects what went wrong. SlowBrowser keeps the
 * entries, the current index and at most one pending move, and gives the router a window built on
 * them. The function wander drives both from a seed, keeps its own record of the shown route, the
 * unsaved work and the open question, and compares that with the router. The delays run on fake
 * timers, which a test has to switch on first.
 */
import { expect, test, vi } from 'vitest'
import { RouteHistory } from './AppRouter.ts'

/** Its moves take a while. One that begins during another takes the place of that, and counts from where that leads. */
class SlowBrowser {
  delay = 0
  private readonly entries = [{ address: 'https://school.example/#!/home', state: null as object | null }]
  private at = 0
  private goal: number | undefined
  private move: ReturnType<typeof setTimeout> | undefined
  private tellMove = () => {}

  /**
   * Counts from the pending goal if there is one. At 3 with a move to 2 under way, another -1 aims
   * at 1, while +1 aims at 3 again and so only cancels the move, without telling the router. A
   * step beyond either end is ignored and leaves a pending move running.
   */
  readonly go = (steps: number): void => {
    const goal = (this.goal ?? this.at) + steps
    if (!this.entries[goal]) return
    this.stop()
    if (goal === this.at) return
    this.goal = goal
    this.move = setTimeout(() => {
      this.stop()
      this.at = goal
      this.tellMove()
    }, this.delay)
  }

  /** The parts of a window that the router uses. Older browsers have no `navigation`. */
  openPage(isOld: boolean): Window {
    const browser = this
    const location = {
      get href() {
        return browser.entry.address
      },
      get hash() {
        return new URL(browser.entry.address).hash
      },
      set hash(hash: string) {
        browser.add(hash, null)
        browser.tellMove()
      },
      replace(hash: string) {
        browser.change(null, hash)
        browser.tellMove()
      },
    }
    const history = {
      get state() {
        return browser.entry.state
      },
      go: browser.go,
      pushState: (state: object) => browser.add(location.href, state),
      replaceState: (state: object, _: string, address = location.href) => browser.change(state, address),
    }
    const navigation = {
      get currentEntry() {
        return { index: browser.at }
      },
      entries: () => browser.entries.map((_, key) => ({ key })),
      // Keys are indexes, but `go` counts from the pending goal, so that is taken off here: with
      // goal 2, key 0 becomes go(-2).
      traverseTo: (key: number) => browser.go(key - (browser.goal ?? browser.at)),
    }
    const addEventListener = (_: string, listener: () => void) => {
      this.tellMove = listener
    }
    const page = { location, history, addEventListener, dispatchEvent: () => true }
    return { ...page, navigation: isOld ? undefined : navigation } as unknown as Window
  }

  private get entry() {
    return this.entries[this.at]!
  }

  /**
   * Cancels a pending move and cuts off what lay ahead: added at index 1 of 4 entries, the new one
   * gets index 2 and the former 2 and 3 are gone.
   */
  private add(address: string, state: object | null): void {
    this.stop()
    const { href } = new URL(address, this.entry.address)
    this.entries.splice(++this.at, Infinity, { address: href, state })
  }

  private change(state: object | null, address: string): void {
    this.entries[this.at] = { address: new URL(address, this.entry.address).href, state }
  }

  private stop(): void {
    clearTimeout(this.move)
    this.goal = undefined
  }
}

/** Somebody presses this and that, often before the browser has followed. Gives what is wrong in the end. */
async function wander(seed: number, isOld: boolean): Promise<string[]> {
  // The same seed gives the same presses, so a fault can be replayed from the seed in front of its
  // text.
  let chance = seed * 7919
  const below = (end: number) => {
    chance = (chance * 1103515245 + 12345) % 2 ** 31
    return Math.floor((chance / 2 ** 31) * end)
  }
  const browser = new SlowBrowser()
  const router = new RouteHistory(browser.openPage(isOld))
  const faults: string[] = []
  let [shown, isDirty, isAgreed] = [router.route, false, false]
  let answer: ((isAgreed: boolean) => void) | undefined
  router.subscribe('change', () => {
    // Has to come before the reset below, which wipes the marks of the page that was left.
    if (isDirty && !isAgreed && router.route !== shown) faults.push(`${shown} was left without a question`)
    if (router.route !== shown) [isDirty, isAgreed] = [false, false]
    shown = router.route
  })
  router.holdBack = () => {
    if (!isDirty) return undefined
    return new Promise((resolve) => {
      // Clears itself before it resolves, so that one question gets one answer, and notes the
      // consent before the router can act on it.
      answer = (isYes) => {
        ;[answer, isAgreed] = [undefined, isYes]
        resolve(isYes)
      }
    })
  }
  const onPage = [
    () => router.navigate(`page${below(1000)}`),
    () => router.leave(),
    () => router.addStep(() => true),
    () => {
      isDirty = true
    },
    () => {
      const end = router.addCover(() => end())
    },
  ]
  const always = [
    () => browser.go(-1),
    () => {
      browser.go(-1)
      setTimeout(browser.go, below(100), -1)
    },
    () => browser.go(1),
    () => answer?.(below(2) === 1),
  ]
  for (const route of ['drive', 'classes', 'reports']) router.navigate(route)
  for (let press = 0; press < 15; press++) {
    browser.delay = [5, 40, 150, 400][below(4)]!
    // While a question is open, only the browser's buttons and the answer can be pressed.
    const choices = answer ? always : [...always, ...onPage]
    choices[below(choices.length)]!()
    await vi.advanceTimersByTimeAsync([1, 50, 300, 1500][below(4)]!)
  }
  // Far longer than the slowest move of 400 ms, so that none is still under way when the end is
  // judged.
  await vi.advanceTimersByTimeAsync(10_000)
  if (answer) {
    answer(true)
    await vi.advanceTimersByTimeAsync(10_000)
    // A change of route resets isDirty, so if it is still set, the move that was agreed to hasn't
    // happened.
    if (isDirty) faults.push(`${shown} stays, though its user has agreed to leave`)
  }
  if (shown !== router.route) faults.push(`${shown} is shown at the address of ${router.route}`)
  return faults.map((fault) => `${seed}: ${fault}`)
}

test.each([false, true])(
  'whatever is pressed before a slow browser has followed, no work is lost and the address is right (old: %s)',
  async (isOld) => {
    vi.useFakeTimers()
    const faults: string[] = []
    for (let seed = 1; seed <= 400; seed++) faults.push(...(await wander(seed, isOld)))
    vi.useRealTimers()
    expect(faults).toEqual([])
  },
)

test('in a tab of its own, too, Back closes what lies over the page', async () => {
  vi.useFakeTimers()
  const browser = new SlowBrowser()
  const router = new RouteHistory(browser.openPage(false))
  const close = vi.fn()
  router.addCover(close)
  // The browser ignores a step before its first entry, so Back has somewhere to go only if the
  // router has added an entry for the cover.
  browser.go(-1)
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  expect([close.mock.calls.length, router.route, router.hasHistory]).toEqual([1, 'home', false])
})
