// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { ResponseDraft } from './ResponseDraft.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  localStorage.clear()
})

test('saves 3 s after the last key, and what is typed during a request after it', async () => {
  const answer = withResolvers<void>()
  const send = vi.fn((_text: string, _base: string) => answer.promise)
  const draft = new ResponseDraft('r', '', send, () => true)
  draft.write('a')
  await vi.advanceTimersByTimeAsync(2000)
  draft.write('ab')
  await vi.advanceTimersByTimeAsync(2999)
  expect(send).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  draft.write('abc')
  answer.resolve()
  expect(await draft.save()).toBe(true)
  expect([send.mock.calls.flat(), localStorage.length]).toEqual([['ab', '', 'abc', 'ab'], 0])
})

test('without the school it tries again, tells once, and the next visit finds the text', async () => {
  const told: boolean[] = []
  const draft = new ResponseDraft(
    'r',
    'old',
    () => Promise.reject(),
    (_, isFirst) => told.push(isFirst) > 0,
  )
  draft.write('new')
  await vi.advanceTimersByTimeAsync(6000)
  expect(told).toEqual([true, false])
  draft.close()

  const send = vi.fn(async (_text: string, _base: string) => {})
  expect(new ResponseDraft('other', 'his', send, () => true).text).toBe('his')
  expect(new ResponseDraft('r', 'old', send, () => true).text).toBe('new')
  await vi.runAllTimersAsync()
  expect([send.mock.calls.flat(), localStorage.length]).toEqual([['new', 'old'], 0])
})

test.each([
  ['was a step on its way', '<p>One, two</p>', '<p>One, two, three</p>'],
  ['holds it and more', '<p>One, two, three, four</p>', '<p>One, two, three, four</p>'],
  ['was written elsewhere', '<p>Other</p>', '<p>Other</p><p>One, two, three</p>'],
])('a kept text meets one at the school that %s', (_, stored, shown) => {
  const [offline, giveUp] = [() => Promise.reject(), () => false]
  new ResponseDraft('r', '<p>One</p>', offline, giveUp).write('<p>One, two, three</p>')
  expect(new ResponseDraft('r', stored, offline, giveUp).text).toBe(shown)
})
