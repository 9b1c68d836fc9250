// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ShownWork } from './ShownWork.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  localStorage.clear()
  sessionStorage.clear()
})

/**
 * What the drawn work answers when it is asked whether all its content is there.
 */
let hasCome = true
/** A page in this tab that begins to draw, and stands still until time goes on. */
const draw = () => new ShownWork(Date.now()).begin('work', () => hasCome)
/**
 * Clearing the session storage makes the next page a new tab, while the notes in local storage
 * stay. The default of 20 seconds exceeds the 15 within which a reopening is put down to
 * impatience.
 */
const openTab = (after = 20_000) => {
  sessionStorage.clear()
  vi.setSystemTime(Date.now() + after)
}
/**
 * Opens one millisecond later by default, because a note only counts for a page opened after it
 * was begun.
 */
const isHeld = (opened = Date.now() + 1) => new ShownWork(opened).hasStopped('work')

// The first note has no ends, so it only holds back its own tab. The second `draw` finds it 20
// seconds old and writes one with `ends` at 1, which holds back every tab.
test('a tab doesn’t draw again at what its page was stopped, and another one not after two ends', () => {
  draw()
  expect(isHeld()).toBe(true)
  openTab()
  expect(isHeld()).toBe(false)
  draw()
  openTab()
  expect(isHeld()).toBe(true)
})

// Five seconds are too short to count as an end, so `ends` stays 0 however often this happens.
test('a busy page may be closed and opened anew at once, again and again', () => {
  for (let count = 0; count < 3; count++) {
    draw()
    openTab(5000)
  }
  expect(isHeld()).toBe(false)
})

test.each([
  ['closed and its tab brought back, with all that it has kept', 'back_forward'],
  ['left for another address and opened again in its tab', 'navigate'],
] as const)('a busy page may be %s', (_, type) => {
  draw()
  const openings = vi.spyOn(performance, 'getEntriesByType')
  openings.mockReturnValue([{ type } as PerformanceNavigationTiming])
  expect(isHeld()).toBe(false)
  // The look before has already stored a new tab name, so even a reload no longer matches the
  // note.
  openings.mockReturnValue([{ type: 'reload' } as PerformanceNavigationTiming])
  expect(isHeld()).toBe(false)
})

// The note begins at the very moment the page was opened, not before it, so it doesn't count as
// left by an earlier page.
test('what a page is still drawing is drawn by its frame for printing too', () => {
  const opened = Date.now()
  draw()
  expect(isHeld(opened)).toBe(false)
})

test.each<[string, () => unknown]>([
  ['has been drawn', () => vi.advanceTimersByTimeAsync(1000)],
  ['is left by closing or loading the page', () => window.dispatchEvent(new Event('pagehide'))],
  [
    'goes into the background, where a tablet may end it',
    () => {
      vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
      document.dispatchEvent(new Event('visibilitychange'))
    },
  ],
])('what %s is drawn the next time', async (_, leave) => {
  draw()
  await leave()
  expect(isHeld()).toBe(false)
})

test('a picture that is still on its way may yet stop the page', async () => {
  hasCome = false
  draw()
  // Well below the 10 seconds after which the page stops waiting for pictures, so the note is
  // still there.
  await vi.advanceTimersByTimeAsync(2000)
  expect(isHeld()).toBe(true)
  hasCome = true
  // Leaves time for two looks 250 ms apart: the first finds the work complete, and only the next
  // takes the note back.
  await vi.advanceTimersByTimeAsync(1000)
  expect(isHeld()).toBe(false)
})
