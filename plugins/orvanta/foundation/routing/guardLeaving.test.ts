// @vitest-environment jsdom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { AppRouter } from './AppRouter.ts'
import { guardLeaving, mayLeavePage, mayReloadPage } from './guardLeaving.ts'

/**
 * Vitest moves `vi.mock` above the imports, so its factory may only use what `vi.hoisted` has made
 * before.
 */
const { askToDiscard } = vi.hoisted(() => ({ askToDiscard: vi.fn() }))
vi.mock('#ui-kit/modals/askToDiscard.ts', () => ({ askToDiscard }))

/** Moves, and lets everybody hear of it. */
const move = (go: () => void) =>
  new Promise((resolve) => {
    // Listens before the move begins, so that the event can't be missed. The timeout lets the
    // other listeners of the same event finish first. A move that fires no popstate would leave
    // this waiting forever.
    window.addEventListener('popstate', () => setTimeout(resolve), { once: true })
    go()
  })
const ends: (() => void)[] = []
const asked: string[] = []

/** A form with something unsaved, whose user gives this answer. */
function openForm(name: string, answer: boolean | Promise<boolean>, isDirty = () => true): void {
  // A new function for each form: `askAll` skips a question that has already been agreed to, and
  // would take a shared one for a single form.
  const mayLeave = async () => {
    asked.push(name)
    return answer
  }
  ends.push(guardLeaving(isDirty, mayLeave))
}

// Leaves "classes" right below "form" in the history, which is where Back leads in the tests
// below.
beforeEach(async () => {
  for (const route of ['classes', 'form']) {
    // To stay where one is moves nothing.
    if (AppRouter.route !== route) await move(() => AppRouter.navigate(route))
  }
})

afterEach(() => {
  // `splice(0)` empties the list as it hands it over, so no guard is ended twice.
  for (const end of ends.splice(0)) end()
  asked.length = 0
})

test.each([
  ['Back', () => AppRouter.back(), 'classes'],
  ['a link', () => AppRouter.navigate('drive'), 'drive'],
  ['a replaced address', () => AppRouter.replace('store'), 'store'],
])('%s asks every unsaved form once, the newest first, and goes when all agree', async (_, leave, target) => {
  const handleChange = vi.fn()
  AppRouter.subscribe('change', handleChange)
  openForm('page', true)
  openForm('untouched', true, () => false)
  openForm('panel', true)
  leave()
  // The answers come asynchronously, so the route is polled. Exactly one change means that the
  // move held back meanwhile wasn't announced as well.
  await expect.poll(() => [AppRouter.route, handleChange.mock.calls.length]).toEqual([target, 1])
  // "untouched" was opened between the two but has nothing unsaved, so it is skipped.
  expect(asked).toEqual(['panel', 'page'])
  AppRouter.unsubscribe('change', handleChange)
})

test('a form that is kept keeps the page, which is told, and asks again the next time', async () => {
  const handleStay = vi.fn()
  AppRouter.subscribe('stay', handleStay)
  openForm('page', true)
  openForm('panel', false)
  for (const times of [1, 2]) {
    await move(() => AppRouter.navigate('drive'))
    // "panel" is the newest and refuses, which ends the round before "page" is asked. So each try
    // adds one question and one "stay": 1 and 1, then 2 and 2.
    expect([asked.length, handleStay.mock.calls.length, AppRouter.route]).toEqual([times, times, 'form'])
  }
  AppRouter.unsubscribe('stay', handleStay)
  expect(await mayLeavePage()).toBe(false)
})

test.each([
  ['a link', () => AppRouter.navigate('drive')],
  ['a replaced address', () => AppRouter.replace('store')],
  ['Back', () => AppRouter.back()],
])('after %s was refused, Back leads to the page before', async (_, leave) => {
  let isDirty = true
  openForm('form', false, () => isDirty)
  // The route's name alone wouldn't show whether the page is at its old entry or at another one
  // with the same route.
  const { routePlace } = history.state
  await move(leave)
  await expect.poll(() => [AppRouter.route, history.state.routePlace]).toEqual(['form', routePlace])
  // With nothing unsaved the next Back isn't held, so it shows where the history really leads.
  isDirty = false
  await move(() => AppRouter.back())
  expect(AppRouter.route).toBe('classes')
})

test('a double press on Exit leads one page back', async () => {
  // The spy still calls the real `go`, so the popstate that `move` waits for does arrive.
  const back = vi.spyOn(history, 'go')
  onTestFinished(() => back.mockRestore())
  await move(() => {
    AppRouter.back()
    AppRouter.back()
  })
  expect(back).toHaveBeenCalledOnce()
})

test('Back pressed again while the question is open neither asks twice nor goes twice', async () => {
  let answer = (_: boolean) => {}
  // The promise stays open until the test calls `answer`, which is set at once because a promise
  // runs its executor immediately.
  openForm('form', new Promise((resolve) => (answer = resolve)))
  for (const _ of [1, 2]) await move(() => AppRouter.back())
  await move(() => answer(true))
  expect([asked, AppRouter.route]).toEqual([['form'], 'classes'])
})

test('a selection in the address, and the one that a first save gives, leave nothing', async () => {
  // This form would refuse, so an empty `asked` together with the new route shows that it was
  // never consulted.
  openForm('form', false)
  await move(() => AppRouter.navigate('form/list-s=7'))
  await move(() => AppRouter.replace('form/42', true, { savedFrom: 'form' }))
  expect([asked, AppRouter.route]).toEqual([[], 'form/42'])
})

test('the browser asks when the tab is closed, as long as something is unsaved', () => {
  // `dispatchEvent` gives false once a listener has prevented the default, so false means that the
  // browser would ask.
  const closes = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  let isDirty = true
  openForm('form', true, () => isDirty)
  expect(closes()).toBe(false)
  isDirty = false
  expect(closes()).toBe(true)
})

test('what the tab keeps is asked about only before that ends, and once for all forms', async () => {
  // The global of this name is `mayCloseWindow`, which asks `mayEnd`; the imported function asks
  // `mayLeave`.
  const { mayLeavePage: mayClose } = globalThis as unknown as { mayLeavePage(): Promise<boolean> }
  const mayEnd = vi.fn(async () => false)
  for (const _ of ['post', 'comment']) {
    ends.push(
      guardLeaving(
        () => true,
        async () => true,
        mayEnd,
      ),
    )
  }
  expect([await mayLeavePage(), mayEnd.mock.calls.length]).toEqual([true, 0])
  expect(await mayClose()).toBe(false)
  // A refusal ends the round at the first form anyway. Only with an agreement does a single call
  // show that the second form, with the same question, is skipped.
  mayEnd.mockClear().mockResolvedValue(true)
  expect([await mayClose(), mayEnd.mock.calls.length]).toEqual([true, 1])
})

test('the desktop shell’s window waits for a save, and asks only while something is still being sent', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let isSending = true
  const guard = (event: Event) => isSending && event.preventDefault()
  window.addEventListener('beforeunload', guard)
  onTestFinished(() => window.removeEventListener('beforeunload', guard))
  const { mayLeavePage: mayClose } = globalThis as unknown as { mayLeavePage(): Promise<boolean> }
  openForm('form', true)

  askToDiscard.mockResolvedValue(false)
  const answer = mayClose()
  // Four pauses of 500 ms pass before the fifth check asks the user, at 2000 ms, so 5000 ms is
  // ample.
  await vi.advanceTimersByTimeAsync(5000)
  expect([await answer, asked]).toEqual([false, ['form']])

  askToDiscard.mockClear()
  const later = mayClose()
  await vi.advanceTimersByTimeAsync(100)
  // Sending ends at 100 ms, so the check at 500 ms finds nothing left and no question is put.
  isSending = false
  await vi.advanceTimersByTimeAsync(1000)
  expect([await later, askToDiscard.mock.calls.length]).toEqual([true, 0])
})

test.each([
  ['in the desktop shell, which asks nothing itself', true],
  ['but not in a browser, which asks itself', false],
])('before a reload, what is still being saved is asked about %s', async (_, isInShell) => {
  vi.useFakeTimers()
  if (isInShell) vi.stubGlobal('desktop', {})
  const guard = (event: Event) => event.preventDefault()
  window.addEventListener('beforeunload', guard)
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
    window.removeEventListener('beforeunload', guard)
  })
  askToDiscard.mockClear().mockResolvedValue(false)
  const answer = mayReloadPage()
  await vi.advanceTimersByTimeAsync(5000)
  // In the shell the checks run out and the mocked question refuses. In the browser only the
  // guards count, and none is open here.
  expect([await answer, askToDiscard.mock.calls.length]).toEqual(isInShell ? [false, 1] : [true, 0])
})
