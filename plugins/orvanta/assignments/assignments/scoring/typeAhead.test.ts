// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { typeAhead } from './typeAhead.ts'

test('what is typed before the next score field is there goes into it, and never into the one that was left', async () => {
  // The first field plays the score being left, the second the one that appears for the next work.
  const [left, next] = [1, 2].map(() => document.body.appendChild(document.createElement('input')))
  const onEnter = vi.fn()
  const leave = (typed: string) => {
    left!.focus()
    return typeAhead({ place: document.body, label: 'Score', typed, onEnter })
  }
  // Splits into "12", "7" and "". The first goes into the field; the rest, joined again, is "7\n".
  leave('12\n7\n')
  next!.focus()
  await vi.waitFor(() => expect(onEnter).toHaveBeenCalledExactlyOnceWith('7\n'))
  expect(next!.value).toBe('12')

  // Focus goes back to the field it came from, so the 9 is dropped.
  const ahead = leave('9')
  left!.focus()
  await vi.waitFor(() => expect(ahead.isConnected).toBe(false))
  expect(left!.value).toBe('')
})
