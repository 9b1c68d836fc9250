// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { CountdownTimer, type CountdownTimerProps } from './CountdownTimer.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// The alert takes its words from `lang`, and `after` knows the ending by them.
Object.assign(lang, texts)

beforeEach(() => {
  vi.useFakeTimers()
})

/**
 * Mounts one timer and keeps its root, so that `set` updates the same instance, with the time it
 * has counted so far, instead of starting a new one.
 */
function show(first: CountdownTimerProps) {
  const holder = document.createElement('div')
  const root = createRoot(holder)
  const set = (props: CountdownTimerProps) => act(() => root.render(<CountdownTimer {...props} />))
  set(first)
  return {
    set,
    remove: () => act(() => root.unmount()),
    after(seconds: number) {
      act(() => vi.advanceTimersByTime(seconds * 1000))
      const timer = holder.querySelector('.ov-timer')!
      // An alert without text gives an empty string here, so that nothing is appended before the
      // ending.
      return `${timer.textContent}${holder.querySelector('[role=alert]')!.textContent && ' ending'}`
    },
  }
}

// Steps add up within a row. 3723 seconds less 124 are 3599, and the hours vanish. Ten seconds
// left are not yet below the limit, nine are. With 3 the mark still waits for the first tick, as
// mounting sets only the text.
test.each<[string, number, ...[number, string][]]>([
  ['with hours, then without', 3723, [0, '01:02:03'], [124, '59:59']],
  ['marked as ending for the last ten seconds', 15, [5, '00:10'], [1, '00:09 ending']],
  ['ending at once when little is left', 3, [0, '00:03'], [1, '00:02 ending']],
])('shows the time %s', (_, remainingTime, ...steps) => {
  const timer = show({ remainingTime })
  for (const [seconds, text] of steps) expect(timer.after(seconds)).toBe(text)
})

test('reports the time-out once, a tick after 00:00, and never once it is gone', () => {
  const onTimeout = vi.fn()
  const timer = show({ remainingTime: 3, onTimeout })
  // The third tick reaches 0, which still counts as time left; only the fourth, at -1, stops the
  // interval and reports.
  expect(timer.after(3)).toBe('00:00 ending')
  expect(onTimeout).not.toHaveBeenCalled()
  timer.after(10)
  expect(onTimeout).toHaveBeenCalledOnce()

  const removed = show({ remainingTime: 1, onTimeout })
  removed.remove()
  vi.advanceTimersByTime(5000)
  expect(onTimeout).toHaveBeenCalledOnce()
})

test('goes on from a new time, but not from a new 0', () => {
  const timer = show({ remainingTime: 60 })
  timer.after(18)
  timer.set({ remainingTime: 90 })
  expect(timer.after(1)).toBe('01:29')
  timer.set({ remainingTime: 0 })
  // A 0 is passed over like a missing value, so 89 seconds simply become 88.
  expect(timer.after(1)).toBe('01:28')
})

test('asks the school for the time when the device has slept or its clock was set', async () => {
  const school = vi.fn(() => Promise.reject(new TypeError('Failed to fetch')))
  vi.stubGlobal('fetch', school)
  const onTimeout = vi.fn()
  const timer = show({ remainingTime: 120, onTimeout })
  timer.after(5)
  // Nobody answers, so the device's own clock counts. Set back, it gives no time.
  vi.setSystemTime(Date.now() + 75_000)
  // This tick notices the jump and only asks, so the text stays as it was.
  expect(timer.after(1)).toBe('01:55')
  await vi.advanceTimersByTimeAsync(0)
  // Once the request has failed, the whole gap counts: 75 seconds and two ticks from 115 leave 38.
  expect(timer.after(1)).toBe('00:38')
  vi.setSystemTime(Date.now() - 3_600_000)
  timer.after(1)
  await vi.advanceTimersByTimeAsync(0)
  expect(timer.after(1)).toBe('00:38')

  const now = Date.now() + 10_000
  school.mockResolvedValue(new Response('{}', { headers: { 'School-Time': `${now}` } }) as never)
  vi.setSystemTime(Date.now() + 3_600_000)
  timer.after(1)
  await vi.advanceTimersByTimeAsync(0)
  // The answer puts the school 10 seconds ahead, not an hour: with one more tick, 11 seconds go
  // from 38.
  expect(timer.after(1)).toBe('00:27')
  expect(onTimeout).not.toHaveBeenCalled()
  vi.unstubAllGlobals()
})

test('stands still while it is paused', () => {
  const timer = show({ remainingTime: 60, paused: true })
  expect(timer.after(30)).toBe('01:00')
  timer.set({ remainingTime: 60, paused: false })
  expect(timer.after(5)).toBe('00:55')
  timer.set({ remainingTime: 60, paused: true })
  // Ticks go on during a pause and move the counting point along, so the 30 seconds are not taken
  // off later. The repeated 60 equals the time already set and resets nothing.
  expect(timer.after(30)).toBe('00:55')
})
