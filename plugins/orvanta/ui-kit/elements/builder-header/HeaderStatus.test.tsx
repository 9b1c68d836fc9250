// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { SpokenStatus } from './HeaderStatus.tsx'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a screen reader says once that all is saved, when the typing has paused', () => {
  vi.useFakeTimers()
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const root = createRoot(document.createElement('div'))
  // The default pause of 200 ms is shorter than the second of calm that `SpokenStatus` waits for.
  const show = (text: string, pause = 200) => {
    act(() => root.render(<SpokenStatus text={text} />))
    act(() => void vi.advanceTimersByTime(pause))
    return document.querySelector('[role=status]')?.textContent
  }
  // The text found at the start stays unsaid, however long it stands.
  expect(show('Saved', 5000)).toBe('')
  // Each new text clears the timer of the one before, so none of the three is said.
  for (const text of ['Saving', 'Saved', 'Saving']) expect(show(text)).toBe('')
  expect(show('Saved', 1000)).toBe('Saved')
  expect(show('Saving')).toBe('')
  // The same word is said again because "Saving" emptied the status in between.
  expect(show('Saved', 1000)).toBe('Saved')
  act(() => root.unmount())
})
