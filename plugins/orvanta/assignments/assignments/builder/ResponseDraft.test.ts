// @vitest-environment jsdom
import { afterEach, beforeEach, expect, type Mock, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { ResponseDraft } from './ResponseDraft.ts'

// The pause of 3000 ms passes at once with fake timers.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  // The tests share the id 'r', so a text left in storage would be taken up by the next test's
  // draft.
  localStorage.clear()
})

/**
 * Leaves out the third argument, the key, which is generated anew for each text that goes out.
 */
const textsOf = (send: Mock<ResponseDraft['send']>) => send.mock.calls.map(([text, base]) => [text, base])

test('saves 3 s after the last key, and what is typed during a request after it', async () => {
  const answer = withResolvers<undefined>()
  const send = vi.fn<ResponseDraft['send']>(() => answer.promise)
  const draft = new ResponseDraft('r', '', send, () => true)
  draft.write('a')
  await vi.advanceTimersByTimeAsync(2000)
  // Starts the pause again. Counted from the first key it would end 1000 ms from here, not 3000.
  draft.write('ab')
  await vi.advanceTimersByTimeAsync(2999)
  expect(send).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  // The request for 'ab' is still open. Its answer finds another text in the draft, so 'ab'
  // becomes the base and sendAll goes round once more for 'abc'.
  draft.write('abc')
  answer.resolve(undefined)
  expect(await draft.save()).toBe(true)
  expect(localStorage.length).toBe(0)
  expect(textsOf(send)).toEqual([
    ['ab', ''],
    ['abc', 'ab'],
  ])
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
  // Two pauses pass: the try at 3000 ms fails and sets the next, which fails at 6000 ms.
  await vi.advanceTimersByTimeAsync(6000)
  expect(told).toEqual([true, false])
  // Stands for a closed page, as the first draft would otherwise go on trying.
  vi.clearAllTimers()

  const send = vi.fn<ResponseDraft['send']>(async () => null)
  expect(new ResponseDraft('other', 'his', send, () => true).text).toBe('his')
  expect(new ResponseDraft('r', 'old', send, () => true).text).toBe('new')
  await vi.runAllTimersAsync()
  expect([textsOf(send), localStorage.length]).toEqual([[['new', 'old']], 0])
})

test('what has no answer goes out again as the same request, also after a reload, and before what is newer', async () => {
  const lost = vi.fn<ResponseDraft['send']>(() => Promise.reject())
  const first = new ResponseDraft('r', '', lost, () => true)
  first.write('One')
  await first.save()
  first.write('One, two')
  vi.clearAllTimers()
  const send = vi.fn<ResponseDraft['send']>(async () => null)
  // The stored 'One' isn't the kept text, so the constructor takes over the kept base '' and the
  // kept request with its key.
  await new ResponseDraft('r', 'One', send, () => true).save()
  expect(send.mock.calls[0]).toEqual(lost.mock.calls[0])
  expect(textsOf(send)).toEqual([
    ['One', ''],
    ['One, two', 'One'],
  ])
})

test('the text that the school has joined is shown, but never in place of newer words', async () => {
  const draft = new ResponseDraft(
    'r',
    '',
    async (text) => `Phone. ${text}`,
    () => true,
  )
  draft.write('Laptop')
  const saving = draft.save()
  // Changes nothing, since 'Laptop' isn't saved yet.
  draft.follow('Phone.')
  draft.write('Laptop.')
  await Promise.resolve()
  expect(draft.text).toBe('Laptop.')
  await saving
  expect(draft.text).toBe('Phone. Laptop.')
  draft.follow('Tablet.')
  expect(draft.text).toBe('Tablet.')
})

test('what a full browser has kept of a text doesn’t come back once the school has more of it', async () => {
  const send = vi.fn<ResponseDraft['send']>(async () => null)
  const draft = new ResponseDraft('r', '', send, () => true)
  draft.write('Frogs sing')
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  // Storage still holds 'Frogs sing', as setItem throws. Unless settle removed it, the next draft
  // would take it for unsaved words.
  draft.write('Toads sing')
  await draft.save()
  full.mockRestore()
  expect(new ResponseDraft('r', 'Toads sing', send, () => true).text).toBe('Toads sing')
})
