// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { FrameInTurn } from './FrameInTurn.tsx'

test('the frames of an ordinary card come at once, and hundreds one after the other', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.useFakeTimers()
  const root = createRoot(document.body)
  onTestFinished(() => {
    act(() => root.unmount())
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
  // The titles are keys, so frames shown earlier stay mounted and keep their turn when the count
  // grows.
  const show = (count: number) => {
    const frames = Array.from({ length: count }, (_, index) => `frame ${index}`)
    act(() => root.render(frames.map((title) => <FrameInTurn key={title} title={title} srcDoc="Hello" />)))
    return document.querySelectorAll('iframe').length
  }
  const wait = (time: number) => act(() => void vi.advanceTimersByTime(time))
  expect(show(10)).toBe(10)
  wait(2000)
  // The wait has given the first ten places back, so 20 new frames join the 10 at once, which
  // makes 30. At one per 50 ms, the next second brings 50, and the remaining 250 need 12.5
  // seconds.
  expect(show(300)).toBeLessThan(50)
  wait(1000)
  expect(show(300)).toBeLessThan(100)
  wait(20_000)
  expect(show(300)).toBe(300)
})
