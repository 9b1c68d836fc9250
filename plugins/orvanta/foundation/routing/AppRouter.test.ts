// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { HashState } from '../utils/HashState.ts'
import { AppRouter } from './AppRouter.ts'

/**
 * The timeout lets the other listeners of the same event finish before a test looks at the result.
 */
const settled = () =>
  new Promise((resolve) => window.addEventListener('popstate', () => setTimeout(resolve), { once: true }))
/**
 * Listens before it moves, so that the event can't be missed. A move that causes no popstate would
 * leave the test waiting until it times out.
 */
const go = async (move: () => unknown) => {
  const change = settled()
  move()
  await change
}

// All tests here share one router and one browser history. This one must come first, as it expects
// an empty history; the later ones begin by navigating to places of their own.
test('routes are taken, replaced and left again, and the one before is known', async () => {
  const handleChange = vi.fn()
  AppRouter.subscribe('change', handleChange)
  expect(AppRouter.hasHistory).toBe(false)

  // Three ways to write a route, with a slash, with a hash and bare, all lead to the same form of
  // address.
  for (const path of ['/drive', '#/classes/7b', 'edit-profile']) {
    const change = settled()
    AppRouter.navigate(path)
    await change
  }
  expect(location.hash).toBe('#!/edit-profile')
  expect(AppRouter.getHistoryEntry(-1)).toBe('classes/7b')

  let change = settled()
  AppRouter.replace('/store')
  await change
  expect([location.hash, AppRouter.getHistoryEntry(-1)]).toEqual(['#!/store', 'classes/7b'])

  // The state of a page's lists stands in its address and makes no place of its own.
  change = settled()
  HashState.set('list', { open: 'all' })
  await change
  // The same value again is not waited for, as it changes nothing and brings no event.
  HashState.set('list', { open: 'all' })
  expect([HashState.get('list', true), AppRouter.getHistoryEntry(-1)]).toEqual([{ open: 'all' }, 'classes/7b'])

  change = settled()
  AppRouter.back()
  await change
  expect([location.hash, AppRouter.getHistoryEntry(-1)]).toEqual(['#!/classes/7b', 'drive'])
  expect(AppRouter.hasHistory).toBe(true)
  // Three routes, one replacement, one change of the list's state and one step back make six. The
  // repeated state adds none.
  expect(handleChange).toHaveBeenCalledTimes(6)
})

test('a page counts as left once another is shown, and not as its first save gives it an address', async () => {
  await go(() => AppRouter.navigate('drive'))
  await go(() => AppRouter.navigate('edit-rubric/directory'))
  // Copies the number as it is now, to compare the later counts with.
  const { pagesLeft } = AppRouter
  // The save turns "directory" into "1" within the same page. `savedFrom` names the part that gave
  // way, and so the page doesn't count as left.
  await go(() => AppRouter.replace('edit-rubric/1', true, { savedFrom: 'directory' }))
  await go(() => HashState.set('list', 1))
  expect(AppRouter.pagesLeft).toBe(pagesLeft)

  // While its user is asked, the address may be that of the next page already.
  let asked = 0
  // Notes the count while the question is open. It must still be the old one, and rise by one only
  // after the answer lets the page go.
  AppRouter.holdBack = () => {
    asked = AppRouter.pagesLeft
    return Promise.resolve(true)
  }
  AppRouter.replace('drive')
  await vi.waitFor(() => expect(AppRouter.pagesLeft).toBe(pagesLeft + 1))
  AppRouter.holdBack = undefined
  expect([asked, location.hash]).toEqual([pagesLeft, '#!/drive'])
})

test('Back undoes a step within a page, keeps what its address has noted since, and passes over one that is gone', async () => {
  let isOpen = true
  // Its answer tells the router whether there was anything to undo. With false, Back goes on to
  // the page before.
  const close = () => {
    const wasOpen = isOpen
    isOpen = false
    return wasOpen
  }
  await go(() => AppRouter.navigate('classes'))
  await go(() => AppRouter.navigate('drive/folder=1'))
  AppRouter.addStep(close)
  // The address changes while the step is open. Back must end at folder 2, though the entry
  // beneath the step was made with folder 1.
  await go(() => HashState.set('folder', 2))
  await go(() => AppRouter.back())
  expect([isOpen, location.hash, AppRouter.getHistoryEntry(-1)]).toEqual([false, '#!/drive/folder=2', 'classes'])

  // Forward doesn't open it again, so the next Back has nothing to undo.
  await go(() => history.forward())
  await go(() => HashState.set('folder', 3))
  await go(() => AppRouter.back())
  // Passing over a spent step takes a further move after the first event, so the route is polled
  // for.
  await vi.waitFor(() => expect(AppRouter.route).toBe('classes'))

  await go(() => AppRouter.navigate('drive/folder=3'))
  // `isOpen` is still false here, so this step is spent from the start and one Back leads to
  // "classes".
  AppRouter.addStep(close)
  await go(() => AppRouter.back())
  await vi.waitFor(() => expect(AppRouter.route).toBe('classes'))

  await go(() => AppRouter.navigate('drive/folder=4'))
  isOpen = true
  AppRouter.addStep(close)
  // The step has an entry of its own in the browser's history, but the page before is still
  // "classes" and not the folder itself.
  expect(AppRouter.getHistoryEntry(-1)).toBe('classes')
  // Who stays for what is unsaved still finds the way back.
  const refuse = vi.fn(async () => false)
  AppRouter.holdBack = refuse
  await go(() => AppRouter.leave())
  // After a refusal the history must stand on the step's entry again, or the next attempt to leave
  // would count from the wrong place.
  await vi.waitFor(() => expect([refuse.mock.calls.length, history.state.isStep]).toEqual([1, true]))
  AppRouter.holdBack = undefined
  await go(() => AppRouter.leave())
  // `isOpen` stays true: leaving takes the step along without calling `close`.
  await vi.waitFor(() => expect([isOpen, AppRouter.route]).toEqual([true, 'classes']))

  // Neither the first save nor another page in its place leaves the old address behind.
  await go(() => AppRouter.navigate('quiz'))
  isOpen = true
  AppRouter.addStep(close)
  // Both the page's entry and that of its step must take the new address, or Back would close the
  // step and show "quiz" again.
  await go(() => AppRouter.replace('quiz/42', true, { savedFrom: '' }))
  await go(() => AppRouter.back())
  expect([isOpen, AppRouter.route]).toEqual([false, 'quiz/42'])
  AppRouter.addStep(close)
  // Replacing the page while a step is open removes both entries, so that the next Back leads
  // straight to "classes".
  AppRouter.replace('reports')
  await vi.waitFor(() => expect(AppRouter.route).toBe('reports'))
  await go(() => AppRouter.back())
  expect(AppRouter.route).toBe('classes')
})

test('who turns back from an address that was left before the page had loaded stays one step after it', async () => {
  await go(() => AppRouter.navigate('home'))
  await go(() => AppRouter.navigate('drive'))
  // Takes the router's state off this entry, as on one that was made before the router ran.
  history.replaceState(null, '')
  const currentEntry = {
    // A getter, as the place must follow each move: 1 at "drive" or while the state is masked, and
    // 2 at "classes".
    get index() {
      return AppRouter.route === 'drive' || history.state?.masked ? 1 : 2
    },
  }
  vi.stubGlobal('navigation', { currentEntry })
  await go(() => AppRouter.navigate('classes'))
  AppRouter.holdBack = async () => false
  await go(() => history.back())
  AppRouter.holdBack = undefined
  expect(AppRouter.route).toBe('classes')
  await vi.waitFor(() => expect(history.state.masked).toBe(undefined))
  // A single Back reaches "drive", which shows that the refused one has left no extra entry
  // between the two.
  await go(() => history.back())
  expect(AppRouter.route).toBe('drive')
  vi.unstubAllGlobals()
})

test('after Back nothing is added to the history, as the next Back would then leave the whole site', async () => {
  const addEntry = vi.spyOn(history, 'pushState')
  const opened = ['list', 'details']
  // Each call closes the topmost view and adds a step for the one beneath it, so two presses of
  // Back empty the list.
  const close = () => {
    opened.pop()
    if (opened.length > 0) AppRouter.addStep(close)
    return true
  }
  await go(() => AppRouter.navigate('home'))
  await go(() => AppRouter.navigate('bank'))
  AppRouter.addStep(close)
  // The entries made while setting up don't count, only those added after the first Back.
  addEntry.mockClear()
  await go(() => history.back())
  // The new step is in place without a call of `pushState`, as the check at the end proves.
  await vi.waitFor(() => expect(history.state.isStep).toBe(true))
  await go(() => history.back())
  expect([opened, AppRouter.route]).toEqual([[], 'bank'])

  // A page that saves by itself.
  AppRouter.holdBack = async () => true
  await go(() => history.back())
  await vi.waitFor(() => expect(AppRouter.route).toBe('home'))
  AppRouter.holdBack = undefined
  expect(addEntry).not.toHaveBeenCalled()
})

test('a page that is saved for the first time as Back is pressed gets its address, and leaves the one before alone', async () => {
  await go(() => AppRouter.navigate('drive'))
  await go(() => AppRouter.navigate('quiz'))
  AppRouter.holdBack = async () => {
    // Lets the replacement happen after the handler of Back has returned, when the browser already
    // stands on the entry of "drive". Written there, the new address would overwrite that page.
    await Promise.resolve()
    AppRouter.replace('quiz/42', true, { savedFrom: '' })
    return false
  }
  await go(() => history.back())
  await vi.waitFor(() => expect(AppRouter.route).toBe('quiz/42'))
  AppRouter.holdBack = undefined
  await go(() => history.back())
  expect(AppRouter.route).toBe('drive')
})

test('Back closes what lies over the page first, also once more where that has stayed open', async () => {
  await go(() => AppRouter.navigate('classes'))
  await go(() => AppRouter.navigate('roster'))
  // Closes nothing by itself, so the cover stays and the second Back has to call it again.
  const close = vi.fn()
  const uncover = AppRouter.addCover(close)
  for (const times of [1, 2]) {
    await go(() => history.back())
    // The state is masked while the router returns to the covered page. A further Back before that
    // ends would start from the wrong entry.
    await vi.waitFor(() => expect(history.state.masked).toBe(undefined))
    expect([close.mock.calls.length, AppRouter.route]).toEqual([times, 'roster'])
  }
  uncover()
  // Views that keep their state in the address follow this event.
  const hears = vi.fn()
  // Added only now, so the count of one belongs to the Back that really leaves the page.
  window.addEventListener('hashchange', hears)
  await go(() => history.back())
  expect([close.mock.calls.length, AppRouter.route, hears.mock.calls.length]).toEqual([2, 'classes', 1])
  window.removeEventListener('hashchange', hears)

  // A page that leaves by itself takes along what lies over it.
  await go(() => AppRouter.navigate('roster'))
  const endCover = AppRouter.addCover(close)
  await go(() => AppRouter.leave())
  // Still two calls: `leave` doesn't ask the cover to close first, as Back does.
  expect([close.mock.calls.length, AppRouter.route]).toEqual([2, 'classes'])
  endCover()
})

test('the answer to a question still counts where a second press of Back has taken away the way to its page', async () => {
  await go(() => AppRouter.navigate('drive'))
  await go(() => AppRouter.navigate('roster'))
  AppRouter.holdBack = async () => true
  // Swallows one move, as if the browser had dropped it. Later calls work again, so the router can
  // still reach "drive" by another attempt.
  const dropped = vi.spyOn(history, 'go').mockImplementationOnce(() => {})
  await go(() => history.back())
  expect(dropped).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(history.state.masked).toBe(undefined))
  AppRouter.holdBack = undefined
  await vi.waitFor(() => expect(AppRouter.route).toBe('drive'))
  dropped.mockRestore()
})

test('what a dialog leads to as Back closes it stands after its page, and not in its place', async () => {
  await go(() => AppRouter.navigate('classes'))
  await go(() => AppRouter.navigate('roster'))
  // The callback may use `uncover` as it runs only once Back is pressed, after the constant has
  // been set.
  const uncover = AppRouter.addCover(() => {
    uncover()
    AppRouter.navigate('reports')
  })
  await go(() => history.back())
  await vi.waitFor(() => expect(AppRouter.route).toBe('reports'))
  await go(() => history.back())
  // Had "reports" taken the place of its page, this Back would have led to "classes".
  expect(AppRouter.route).toBe('roster')
})

test('Exit that is pressed again, as a busy browser has not yet gone back, leads one page back', async () => {
  for (const route of ['home', 'drive', 'quiz']) await go(() => AppRouter.navigate(route))
  // Kept from before the spy, so that the delayed move reaches the browser and not the spy again.
  const { go: move } = history
  const late = vi.spyOn(history, 'go').mockImplementation((steps) => {
    setTimeout(() => {
      // The second press falls between the request to go back and the move itself. It must ask for
      // no further move: two would lead from "quiz" past "drive" to "home".
      AppRouter.leave()
      move.call(history, steps)
    }, 400)
  })
  await go(() => AppRouter.leave())
  expect([late.mock.calls.length, AppRouter.route]).toEqual([1, 'drive'])
  late.mockRestore()
})
