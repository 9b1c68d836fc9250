// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { findCardById, findComponentById } from '../../model/findCardById.ts'
import type { Lesson } from '../../model/Lesson.ts'
import { LessonPersistence } from '../../model/LessonPersistence.ts'
import { applyLessonMessage } from '../../model/messages/applyLessonMessage.ts'
import { LESSON_REFUSAL } from '../../model/messages/findRefusal.ts'
import { nameSeenTexts } from '../../model/messages/joinTexts.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'
import { sampleLesson } from '../../model/testing/sampleLesson.ts'
import { typedTexts } from '../typedTexts.ts'
import { type ReceiverConfig, readEdit } from './Link.ts'
import { ServerLink } from './ServerLink.ts'

/** Of a text, or of a card's notes. */
const textOf = (lesson: Lesson, id: string) =>
  String(findComponentById(lesson, id)?.blob.content ?? findCardById(lesson, id)?.notes ?? '')
const write = (id: string, value: string): LessonMessage =>
  id === 'a2'
    ? { type: 'cardNoteUpdate', data: { id, notes: value } }
    : { type: 'componentUpdate', data: { id, blob: [{ property: 'content', value }] } }

/** A page at a school whose cards have room for so many letters. */
async function open(room: number, refusal: string = LESSON_REFUSAL.TOO_LARGE) {
  // Held in an object, as `answer` puts a new lesson in with each change it accepts.
  const school = { lesson: { ...sampleLesson(), revision: 0 } as Lesson }
  let hear = (_: object) => {}
  const answer = (message: CollabMessage) => {
    const body = message.getBody()
    // Even an empty `collabState` marks this as the welcome. Its revision equals the lesson's, so
    // the page doesn't load the lesson again.
    if (message.type === 'lessonJoin') return hear({ ...body, collabState: {}, revision: 0 })
    const next = applyLessonMessage(school.lesson, readEdit(message))
    // The three texts share the room, so a shorter one leaves more for the others.
    if (['one', 'two', 'a2'].map((id) => textOf(next, id)).join('').length > room)
      return hear({ ...body, isError: true, errorMsg: refusal })
    // A refusal leaves the revision as it is. The next accepted change is then exactly one ahead
    // of the page, which would load the lesson again if there were a gap.
    const revision = school.lesson.revision! + 1
    school.lesson = { ...next, revision }
    hear({ ...body, revision })
  }
  vi.spyOn(LessonPersistence, 'joinLesson').mockResolvedValue(undefined as never)
  vi.spyOn(ConnectionManager, 'openConnection').mockResolvedValue(undefined as never)
  const listener = {
    ...{ onMessage: vi.fn(), onLessonChange: vi.fn(), onPresence: vi.fn(), onWelcome: vi.fn() },
    ...{ onPendingChange: vi.fn(), onTextsRefused: vi.fn(), onShutOut: vi.fn() },
  }
  const DataTransmitter = class {
    /**
     * Answers in a microtask, so no echo arrives before `transmit` has returned.
     */
    transmit = (message: CollabMessage) => void queueMicrotask(() => answer(message))
  }
  const DataHandler = class {
    constructor({ onDataDidReceive, onChannelDidConnect }: ReceiverConfig) {
      hear = (body) => onDataDidReceive(undefined, body as never)
      // Put off until the link has stored its receiver: without one it doesn't greet, and `join`
      // would get no welcome.
      queueMicrotask(onChannelDidConnect)
    }
  }
  const link = new ServerLink(school.lesson, { DataTransmitter, DataHandler }, listener)
  await link.join()
  const type = async (id: string, value: string) => {
    link.send(nameSeenTexts(link.lesson, write(id, value)))
    // Not zero, since a refused text goes on counting as pending.
    await vi.waitFor(() => expect(link.pending).toBeLessThan(2))
    // Lets the microtasks that are left run out, such as a refused text that is sent once more.
    await new Promise((done) => setTimeout(done))
    return [textOf(link.lesson, id), textOf(school.lesson, id), link.pending]
  }
  return { link, school, listener, type }
}

test.each(['two', 'a2'])(
  'a text that is too long stays on the page until it is shorter, or another one has made room: %s',
  async (long) => {
    const { school, listener, type } = await open(10)
    expect(await type('one', '12345')).toEqual(['12345', '12345', 0])
    // 5 and 6 letters make 11, one more than there is room for: the page keeps the text, the
    // school has none of it.
    expect(await type(long, '123456')).toEqual(['123456', '', 1])
    // Still one pending, as the new text takes the refused one's place instead of queueing behind
    // it.
    expect(await type(long, '1234567')).toEqual(['1234567', '', 1])
    expect(listener.onTextsRefused).toHaveBeenLastCalledWith(['1234567'], LESSON_REFUSAL.TOO_LARGE)
    // 5 and 4 make 9, which fits.
    expect(await type(long, '1234')).toEqual(['1234', '1234', 0])
    expect(listener.onTextsRefused).toHaveBeenLastCalledWith([])

    expect(await type(long, '1234567')).toEqual(['1234567', '1234', 1])
    // Now 2 and 7 make 9. The confirmed shorter text makes the link send the refused one again,
    // without anybody typing in it.
    expect(await type('one', '12')).toEqual(['12', '12', 0])
    expect(textOf(school.lesson, long)).toBe('1234567')
  },
)

test.each([LESSON_REFUSAL.TOO_LARGE, LESSON_REFUSAL.NO_ROOM, MESSAGE_KEYS.noRoom])(
  'whoever leaves a text with no room gets it back: %s',
  async (reason) => {
    const { link, listener, type } = await open(5, reason)
    await type('one', '123456')
    // Nothing awaits an answer any more, but a refused text is left, so closing hands it back with
    // the key of its refusal.
    link.close()
    const [key, unsaved] = listener.onShutOut.mock.lastCall!
    expect([key, typedTexts(unsaved)]).toEqual([reason, '123456'])
  },
)

test('what is written and waits for the network when a phone throws its page away is sent by the next page of the tab', async () => {
  const { link } = await open(10)
  // The line stays silent from here on, so both edits remain in the outbox.
  vi.spyOn(link.transmitter, 'transmit').mockReturnValue(undefined)
  link.send({ ...write('one', '123'), board: 'class', played: false } as LessonMessage)
  link.send({ ...write('two', '456'), board: 'class', played: true } as LessonMessage)
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  // While the page is hidden, this event makes it store its waiting edits for the tab.
  document.dispatchEvent(new Event('visibilitychange'))
  hidden.mockRestore()

  const next = await open(10)
  await vi.waitFor(() => expect(next.link.pending).toBe(0))
  expect([next.link, next.school].map(({ lesson }) => textOf(lesson, 'one'))).toEqual(['123', '123'])
  // What was only played with isn't stored, so it never reaches the school.
  expect(textOf(next.school.lesson, 'two')).toBe('')
  // The edit that was taken up is announced once, and taken off once it is confirmed.
  expect(next.listener.onPendingChange.mock.calls).toEqual([[1], [-1]])
  // A third page finds nothing, as the drafts are deleted when a page takes them up.
  expect((await open(10)).link.pending).toBe(0)
  // The first page never got its answers. Ending it stops its timer and its listeners, which would
  // otherwise run on into the next tests.
  link.shutOut(LESSON_REFUSAL.ACCESS_DENIED)
})

test.each([
  ['the school', JSON.stringify({ errorMsgKeys: [MESSAGE_KEYS.accessDenied] }), 1],
  ['a filter in between', '<h1>This page is blocked</h1>', 0],
])('only the school’s own refusal ends the editing: %s', async (_, answer, ends) => {
  const { link, listener } = await open(10)
  // Both cases fail with the same status, and only the body tells them apart.
  const reload = vi.spyOn(LessonPersistence, 'reloadLesson').mockRejectedValue(new FailedRequest(403, answer))
  link.send(write('one', '123'))
  // Not awaited, because after a failure that isn't final it goes on asking until the link ends.
  void link.reload()
  await vi.waitFor(() => expect(reload).toHaveBeenCalled())
  await new Promise((done) => setTimeout(done))
  expect(listener.onShutOut).toHaveBeenCalledTimes(ends)
  // Ends the retries of the second case. In the first the link is closed already, and this does
  // nothing.
  link.shutOut(LESSON_REFUSAL.ACCESS_DENIED)
})

test('a lesson that is loaded again is shown once, however many changes the school has confirmed meanwhile', async () => {
  const { link, school, listener } = await open(10)
  // Keeps the load open until the test resolves it, so that the echoes come in meanwhile.
  const { promise, resolve } = withResolvers<{ lesson: Lesson; taken: string[] }>()
  vi.spyOn(LessonPersistence, 'reloadLesson').mockReturnValue(promise)
  const move = (left: number) => link.send({ type: 'componentStylesUpdate', data: { id: 'one', styles: { left } } })
  for (const left of [1, 2, 3]) move(left)
  // From this call on, changes that arrive are held back. The three echoes come later than that,
  // in microtasks at the earliest.
  void link.reload()
  await vi.waitFor(() => expect(school.lesson.revision).toBe(3))
  vi.spyOn(link.transmitter, 'transmit').mockReturnValue(undefined)
  // Gets no answer, so it has to lie on top of the loaded lesson: `left` is 4, though the school
  // has 3.
  move(4)
  // With `taken` empty, the page has to tell from the held echoes, whose revisions 1 to 3 don't
  // exceed the loaded 3, that the lesson contains those moves.
  resolve({ lesson: school.lesson, taken: [] })
  await vi.waitFor(() => expect(link.pending).toBe(1))
  expect(findComponentById(link.lesson, 'one')?.styles.left).toBe(4)
  // The held echoes then take out layers that change nothing, so the listener hears of the load
  // alone.
  expect(listener.onLessonChange).toHaveBeenCalledTimes(1)
  link.shutOut(LESSON_REFUSAL.ACCESS_DENIED)
})
