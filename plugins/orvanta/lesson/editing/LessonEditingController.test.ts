// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { CollabEnvelope } from '#foundation/collab/CollabEnvelope.ts'
import { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root } from '#strings/root.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { LESSON_EVENT, TOOL_NAME } from '../commands/LESSON_EVENT_TABLES.ts'
import { LessonSessionStore } from '../commands/lessonToolStores.ts'
import { findCardById, findComponentById } from '../model/findCardById.ts'
import type { Card } from '../model/Lesson.ts'
import { LessonPersistence } from '../model/LessonPersistence.ts'
import { applyLessonMessage } from '../model/messages/applyLessonMessage.ts'
import { LESSON_REFUSAL, LONGEST_OF_STUDENT } from '../model/messages/findRefusal.ts'
import type { LessonMessage } from '../model/messages/LessonMessage.ts'
import { openComponent } from '../model/storedForm.ts'
import { box, comparable, frozen, outline, sampleLesson } from '../model/testing/sampleLesson.ts'
import { registerPendingChanges } from '../stage/card/pendingChanges.ts'
import { OpenPages } from '../stage/ink/openPages.ts'
import { CollabStateHelper } from './CollabStateHelper.ts'
import { comingEdits } from './comingEdits.ts'
import type { EditData } from './EditEvent.ts'
import { LessonEditingController, type LessonEditingParams } from './LessonEditingController.ts'
import type { ReceiverConfig } from './link/Link.ts'

// The texts of `root` become those of `lang`, so that a notice or a rejection can be compared with
// its entry in `root`.
Object.assign(lang, root)
// `EditHistory` closes a step in a `setTimeout`. With fake timers a step stays open until the test
// moves the clock, so it is the test that decides which events belong together.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A controller on a loopback, through which a test also speaks as a co-editor. */
function open(params: LessonEditingParams = {}) {
  // What the default transmitter sends, in order. It stays empty in a test that brings its own
  // `DataTransmitter`.
  const sent: CollabEnvelope[] = []
  // Set when the controller builds the default `DataHandler`. Until then, and in a test with a
  // handler of its own, `hear` has nobody to speak to and does nothing.
  let receiver: ReceiverConfig | undefined
  // The lessons that the page is told of go through `frozen`, like the one it starts with.
  const onChange = vi.fn(frozen)
  const onActiveToolChanged = vi.fn()
  // `params` comes last, so a test can replace any of these defaults, even the two classes and the
  // callbacks.
  const manager = new LessonEditingController({
    lesson: frozen(sampleLesson()),
    isLocalApp: true,
    DataHandler: class {
      constructor(config: ReceiverConfig) {
        receiver = config
      }
      destroy() {}
    },
    DataTransmitter: class {
      transmit(message: CollabMessage) {
        sent.push(message.getBody())
        // The sender hears its own message too, within the same call. So the controller has to
        // cope with its own edit coming back while it is still sending it.
        receiver?.onDataDidReceive(undefined, message.getBody())
      }
    },
    onChange,
    onActiveToolChanged,
    ...params,
  })
  // The start of the type chooses the handler: `card`, `lesson`, and the rest goes to the
  // components. `flags` are fields of the event itself, beside `type` and `data`, such as
  // `isPlayed` or `skipHistory`.
  const raise = async (type: string, data: EditData = {}, flags = {}) => {
    const { handleCardEvent, handleComponentEvent, handleLessonEvent } = manager
    const handle = type.startsWith('card')
      ? handleCardEvent
      : type.startsWith('lesson')
        ? handleLessonEvent
        : handleComponentEvent
    // A refused event rejects here, before the clock is moved, and the caller sees the rejection
    // unchanged.
    const result = await handle({ type, data, ...flags })
    // One millisecond is enough for the timer with which `EditHistory.record` closes its step. So
    // two calls of `raise` make two steps, unless they are typed into the same text, while events
    // handed straight to a handler can share one.
    await vi.advanceTimersByTimeAsync(1)
    return result
  }
  const hear = async (type: string, data: object) => {
    // The token marks another sender than this page. Its session is `other`, the name under which
    // the tests let this co-editor join and leave.
    receiver?.onDataDidReceive(undefined, { type, data, collaborationToken: 'other:' })
    await vi.advanceTimersByTimeAsync(1)
  }
  return { manager, raise, hear, sent, onChange, onActiveToolChanged }
}

/**
 * The stub of `getThemeById` answers with this theme, whatever id it is asked for.
 */
const DARK = { id: 'dark', name: 'Dark', content: { blank: { backgroundColor: '#2a2140' } } }
const card = (id: string) => ({ card: { id } })
/**
 * The `old` value is not the lesson's. Undo has to put back what the lesson itself held, such as
 * the red of component `one`, and not what the event claims was there before.
 */
const fill = (value: string) => [{ property: 'fill', value, old: 'not what the lesson holds' }]

describe('an edit changes the lesson, reaches co-editors, and is undone and redone exactly', () => {
  // A row is an event, its data and, where the order of cards matters, the expected outline. The
  // lesson begins as `A a1(s1) a2 B b1`: a segment is followed by its cards, and a student card
  // stands in brackets behind its teacher card. So `index: 2` puts `new` between `a1` and `a2`.
  test.each<[string, EditData, string?]>([
    [COMPONENT_EVENT.CREATE, { cardId: 's1', component: { type: 'text', blob: { content: 'x' } } }],
    [COMPONENT_EVENT.BATCH_CREATE, { cardId: 'a2', components: [box('x'), box('y')] }],
    [COMPONENT_EVENT.REMOVE, { component: { id: 'one' } }],
    [COMPONENT_EVENT.BATCH_REMOVE, { components: ['ink', { id: 'one' }] }],
    [
      COMPONENT_EVENT.UPDATE,
      { component: { id: 'one' }, changes: { blob: [{ property: 'actions.restrictors.anchor', value: true }] } },
    ],
    [COMPONENT_EVENT.STYLES_UPDATE, { component: { id: 'three' }, changes: { styles: fill('blue') } }],
    [
      COMPONENT_EVENT.BATCH_UPDATE,
      { components: [{ component: { id: 'ink' }, changes: { blob: [{ property: '__groups.0' }] } }] },
    ],
    [
      COMPONENT_EVENT.BATCH_STYLES_UPDATE,
      { components: [{ componentId: 'two', changes: { styles: [fill('blue')] } }] },
    ],
    [COMPONENT_EVENT.GROUP, { cardId: 'a1', component: { type: 'group', blob: { components: ['one', 'two'] } } }],
    [COMPONENT_EVENT.UNGROUP, { component: { id: 'two' } }],
    [CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, card: { id: 'new' } }, 'A a1(s1) new a2 B b1'],
    [CARD_EVENT.ADD, { cardType: 'SEGMENT', index: 2 }],
    [CARD_EVENT.ADD, { cardType: 'STUDENT', parentId: 'a1' }],
    [CARD_EVENT.ADD, { cardType: 'POLL', index: 9, pollId: 'p' }],
    [CARD_EVENT.ADD_TOOL_ITEM, { cardId: 'a1', item: { toolType: 'ruler' } }],
    [CARD_EVENT.ADD_TOOL_ITEM, { item: { toolType: 'ruler', newCard: true } }],
    [CARD_EVENT.DUPLICATE, card('a1')],
    [CARD_EVENT.REMOVE, card('a1'), 'A a2 B b1'],
    [CARD_EVENT.REMOVE, card('s1'), 'A a1 a2 B b1'],
    [CARD_EVENT.REMOVE, card('B'), 'A a1(s1) a2 b1'],
    [CARD_EVENT.VISIBILITY_TOGGLE, card('A')],
    [CARD_EVENT.AUTO_SEND_TOGGLE, card('a1')],
    [CARD_EVENT.CHANGE_BACKGROUND, { ...card('a1'), styles: { backgroundColor: 'pink' } }],
    [CARD_EVENT.REORDER_COMPONENTS, { cardId: 'a1', order: [{ id: 'one', ordinal: 99 }] }],
    [CARD_EVENT.ANNOTATIONS_CLEARED, { cardId: 'a1', annotations: [findComponentById(sampleLesson(), 'ink')!] }],
    [CARD_EVENT.REORDER_CARD, { ...card('a1'), to: 'b1' }, 'A a2 B b1 a1(s1)'],
    [CARD_EVENT.REORDER_CARD, { ...card('B'), to: 'a1' }, 'A a1(s1) B a2 b1'],
    [CARD_EVENT.MOVE_STUDENT_CARD, { ...card('s1'), from: 'a1', to: 'b1' }, 'A a1 a2 B b1(s1)'],
    [CARD_EVENT.SWAP_TEACHER_TO_STUDENT, { ...card('a2'), to: 'b1' }, 'A a1(s1) B b1(a2)'],
    [CARD_EVENT.SWAP_STUDENT_TO_TEACHER, { ...card('s1'), from: 'a1', to: 'B' }, 'A a1 a2 B s1 b1'],
    [CARD_EVENT.COVER_CARD_SET, { cardId: 'b1' }],
    [CARD_EVENT.ADD_DRIVE_ITEM, { cardId: 'a2', item: { resourceType: 'IMAGE', id: 'photo' } }],
    [LESSON_EVENT.ADD_DRIVE_ITEM_IN_NEW_CARD, { item: { resourceType: 'IMAGE', id: 'photo' } }],
    [COMPONENT_EVENT.CREATE_DUPLICATE, { cardId: 'a2', components: [box('x')] }],
    [CARD_EVENT.ANCHOR_ALL, card('a1')],
    [CARD_EVENT.UPDATE, { cardId: 'a1', properties: { name: 'Start' } }],
    [LESSON_EVENT.CARD_NOTE_CHANGED, { cardId: 'a1', notes: '<p>Slowly</p>' }],
    [LESSON_EVENT.LESSON_PROPERTIES_CHANGED, { changes: { name: 'Angles' } }],
    [LESSON_EVENT.CARD_RATIO_CHANGED, { cardAspectRatio: '16:9' }],
    [LESSON_EVENT.THEME_CHANGED, { themeId: 'dark' }],
  ])('%s %j', async (type, data, cards) => {
    vi.spyOn(LessonPersistence, 'getThemeById').mockResolvedValue(DARK)
    // The ratio is named, so that the row with 16:9 really changes something and its undo has 4:3
    // to go back to.
    const { manager, raise, sent } = open({ lesson: { ...sampleLesson(), styles: { cardAspectRatio: '4:3' } } })
    const before = comparable(manager.lesson)
    await raise(type, data)
    const after = comparable(manager.lesson)
    // A row that did nothing would pass the checks of undo below, so the edit has to show first.
    expect(after).not.toEqual(before)
    if (cards) expect(outline(after)).toBe(cards)
    // Whatever was added, removed or moved, the ordinals of the cards run from 0 without a gap, in
    // the order of the list.
    expect(after.cards.map(({ ordinal }) => ordinal)).toEqual(after.cards.map((_, index) => index))

    // Undo, redo and undo again: the second undo shows that redo has left a step that can itself
    // be taken back exactly.
    for (const [isRedo, wanted] of [
      [false, before],
      [true, after],
      [false, before],
    ] as const) {
      await raise(CARD_EVENT.HISTORY_CHANGE, { isRedo })
      expect(comparable(manager.lesson)).toEqual(wanted)
      // One event is one step. After an undo there is nothing more to undo but something to redo,
      // so the pair is false and true; after the redo it is the other way round.
      expect([manager.hasUndo(), manager.hasRedo()]).toEqual([isRedo, !isRedo])
      // Plays a co-editor: all that was sent so far, the edit and each undo and redo, is applied
      // in order to the lesson of the beginning. It must come to the same lesson as on this page,
      // or the two would drift apart.
      expect(comparable((comparable(sent) as LessonMessage[]).reduce(applyLessonMessage, before))).toEqual(wanted)
    }
  })
})

test('of writing that came in one batch, undo takes back stroke by stroke', async () => {
  const { manager, raise } = open()
  const inkOf = () => findCardById(manager.lesson, 'a2')!.components.map(({ id }) => id)
  // The type `scribble` makes the difference. Ink is taken back one stroke at a time, the latest
  // first: of x, y and z two undos leave x, and one redo brings y back but not z.
  const components = ['x', 'y', 'z'].map((id) => ({ ...box(id), type: 'scribble' }))
  await raise(COMPONENT_EVENT.BATCH_CREATE, { cardId: 'a2', components })
  await raise(CARD_EVENT.HISTORY_CHANGE)
  await raise(CARD_EVENT.HISTORY_CHANGE)
  expect(inkOf()).toEqual(['x'])
  await raise(CARD_EVENT.HISTORY_CHANGE, { isRedo: true })
  expect(inkOf()).toEqual(['x', 'y'])
})

test('what was wiped from a full card is back in its place, and not stroke by stroke', async () => {
  const { manager, raise, sent } = open()
  const present = () => findCardById(manager.lesson, 'a2')!.components
  // 25 strokes lie below one box. The box shows whether the strokes return beneath it or are only
  // put on top.
  const ink = Array.from({ length: 25 }, (_, at) => ({ ...box(`line ${at}`), type: 'scribble' }))
  await raise(COMPONENT_EVENT.BATCH_CREATE, { cardId: 'a2', components: ink })
  await raise(COMPONENT_EVENT.CREATE, { cardId: 'a2', component: box('above') })
  const before = present()
  await raise(CARD_EVENT.ANNOTATIONS_CLEARED, { cardId: 'a2', annotations: before.slice(0, -1) })
  expect(present()).toEqual(before.slice(-1))
  // Only what is sent from here on belongs to the undo.
  const known = sent.length
  await raise(CARD_EVENT.HISTORY_CHANGE)
  expect(present()).toEqual(before)
  // The 25 strokes come back in one message; undone stroke by stroke there would be 25 of them.
  expect(sent.slice(known).filter(({ type }) => /Add|Create/.test(String(type)))).toHaveLength(1)
})

test('a card full of writing comes back, and in messages that a school takes of a student', async () => {
  const { manager, raise, sent } = open()
  const present = () => comparable(findCardById(manager.lesson, 'a1'))
  // Three points for each of 2500 curves make 7500 points a stroke. With five strokes on each of
  // two cards, 75,000 points have to come back with one undo.
  const points = Array.from({ length: 2500 }, (_, x) => ({ type: 'curve', points: Array(3).fill({ x, y: 300.25 }) }))
  const components = Array.from({ length: 5 }, (_, at) =>
    box(`line ${at}`, { type: 'scribble', blob: { __groups: [{ points }] } }),
  )
  for (const cardId of ['a1', 's1']) {
    // Both cards get the same strokes, but under ids of their own, since a component is looked up
    // in the whole lesson by its id alone.
    const own = components.map((stroke) => ({ ...stroke, id: `${stroke.id} of ${cardId}` }))
    await raise(COMPONENT_EVENT.BATCH_CREATE, { cardId, components: own })
  }
  const before = present()
  // The student card `s1` goes with `a1`, so undo has the ink of both to restore.
  await raise(CARD_EVENT.REMOVE, card('a1'))
  const known = sent.length
  await raise(CARD_EVENT.HISTORY_CHANGE)
  expect(present()).toEqual(before)
  const lengths = sent.slice(known).map(({ data }) => JSON.stringify(data).length)
  // The limit holds for a single message and not for the sum, so a card that is too much for one
  // message has to come back in several.
  expect(Math.max(...lengths)).toBeLessThan(LONGEST_OF_STUDENT)
})

test('undo turns to the page whose ink it takes back, and leaves an open one', async () => {
  const { manager, raise } = open({ isPresenter: true })
  // `skipHistory` keeps the turning of pages out of the steps, so undo meets nothing but the sheet
  // and the two strokes.
  const turn = (value: number) => {
    const changes = { blob: [{ property: 'openPage', value }] }
    return raise(COMPONENT_EVENT.UPDATE, { component: { id: 'sheet' }, changes }, { isPlayed: true, skipHistory: true })
  }
  const write = (id: string, page: number) => {
    // `onPage` ties a stroke to a page of the document `sheet`. From it undo can tell which page
    // to show.
    const component = { ...box(id), type: 'scribble', blob: { onPage: { document: 'sheet', page } } }
    return raise(COMPONENT_EVENT.BATCH_CREATE, { cardId: 'a1', components: [component] })
  }
  await raise(COMPONENT_EVENT.CREATE, { cardId: 'a1', component: { ...box('sheet'), type: 'document' } })
  await write('first', 1)
  await turn(3)
  await write('third', 3)
  await turn(1)
  const pages: unknown[] = []
  // Page 1 is open at the start. The first undo takes back `third` and turns to page 3, the second
  // takes back `first` and turns to page 1. The redo brings `first` back on page 1, which is open
  // already, so it stays.
  for (const isRedo of [false, false, true]) {
    await raise(CARD_EVENT.HISTORY_CHANGE, { isRedo })
    pages.push(findComponentById(manager.lesson, 'sheet')?.blob.openPage)
  }
  expect(pages).toEqual([3, 1, 1])
})

test('undo turns back who has turned a page for themselves, and leaves where a class will begin', async () => {
  const { manager, raise } = open()
  const sheet = () => findComponentById(manager.lesson, 'sheet')!
  const onPage = { document: 'sheet', page: 3 }
  // The pages that this user has turned to on `a1`, kept apart from the `openPage` that the lesson
  // holds.
  const pages = OpenPages.of('a1')
  await raise(COMPONENT_EVENT.CREATE, {
    cardId: 'a1',
    component: { ...box('sheet'), type: 'document', blob: { openPage: 3 } },
  })
  const stroke = { ...box('stroke'), type: 'scribble', blob: { onPage } }
  await raise(COMPONENT_EVENT.BATCH_CREATE, { cardId: 'a1', components: [stroke] })
  // Only this user's view goes to page 2; `openPage` in the lesson is still 3, the page of the
  // stroke. Undo has to turn the view to 3, or the stroke would go without being seen to go.
  pages.turn(sheet(), 2)
  await raise(CARD_EVENT.HISTORY_CHANGE)
  expect([findComponentById(manager.lesson, 'stroke'), pages.find(sheet())]).toEqual([undefined, 3])
  pages.turn(sheet(), 3)
  // The lesson now opens at page 1, while this user still looks at page 3, where the stroke
  // belongs.
  await raise(
    COMPONENT_EVENT.UPDATE,
    { component: { id: 'sheet' }, changes: { blob: [{ property: 'openPage', value: 1 }] } },
    { isPlayed: true, skipHistory: true },
  )
  await raise(CARD_EVENT.HISTORY_CHANGE, { isRedo: true })
  // The redo brings the stroke back on page 3, which the user has open already. It must not write
  // 3 into the lesson, as `openPage` says where a class will begin.
  expect([sheet().blob.openPage, pages.find(sheet())]).toEqual([1, 3])
})

test('a text box that has grown with its text is as high as before once the text is taken back', async () => {
  const { manager, raise } = open()
  // `grownText` names the text that made the box higher, and `skipHistory` says that a measured
  // size is no step by itself. Such a growth has to find its way into the step of the typing.
  const grow = (value: number) =>
    raise(
      COMPONENT_EVENT.STYLES_UPDATE,
      { component: { id: 'one' }, changes: { styles: [{ property: 'height', value }] } },
      { skipHistory: true, grownText: 'one' },
    )
  const type = (value: string) =>
    raise(
      COMPONENT_EVENT.UPDATE,
      { component: { id: 'one' }, changes: { blob: [{ property: 'content', value }] } },
      { typedInto: 'one' },
    )
  // The height of 200 comes before any typing, so the history holds it back until the first typing
  // event takes it along. The 333 comes within the typing pause and joins the same step directly.
  // So one undo takes back two texts and two heights.
  await grow(200)
  await type('<p>long</p>')
  await grow(333)
  await type('<p>long and longer</p>')
  await raise(CARD_EVENT.HISTORY_CHANGE)
  expect(findComponentById(manager.lesson, 'one')).toEqual(findComponentById(sampleLesson(), 'one'))
  await raise(CARD_EVENT.HISTORY_CHANGE, { isRedo: true })
  expect(findComponentById(manager.lesson, 'one')?.styles.height).toBe(333)
})

test('undo takes back the stroke that was drawn before a poll, and leaves the poll', async () => {
  const { manager, raise } = open()
  await raise(COMPONENT_EVENT.CREATE, { cardId: 'a1', component: box('stroke') })
  // Asking a poll adds a card and turns to it, but makes no step. Otherwise the undo below would
  // take away the poll, and the stroke would stay.
  await raise(CARD_EVENT.ADD_POLL, { pollId: 'p' })
  const poll = manager.getCurrentCard()?.id
  await raise(CARD_EVENT.HISTORY_CHANGE)
  expect([findComponentById(manager.lesson, 'stroke'), findCardById(manager.lesson, poll)?.type]).toEqual([
    undefined,
    'POLL',
  ])
  expect(manager.hasUndo()).toBe(false)
})

// `askedIn` is the class of the card `asked`, and the test runs in the class `today`. `count` says
// how many of the five top cards stay in front of it: 5 keeps all of them, 1 only the segment `A`.
test.each([
  ['of the same class becomes a bubble', 'today', 5, 'A a1(s1) a2 B b1 asked'],
  ['of an earlier class gets a card of its own', 'yesterday', 5, 'A a1(s1) a2 B b1 asked new'],
  ['of an earlier class gets one in a lesson of nothing else', 'yesterday', 1, 'A asked new'],
])('a poll that is asked beside the answers %s', async (_, askedIn, count, cards) => {
  const lesson = sampleLesson()
  // A copy of `b1` without its components serves as the card with the answers that are being
  // shown.
  const asked = { ...findCardById(lesson, 'b1')!, id: 'asked', type: 'POLL', components: [], askedIn } as Card
  const { manager, raise } = open({ lesson: { ...lesson, cards: [...lesson.cards.slice(0, count), asked] } })
  LessonSessionStore.begin('today')
  await manager.cardSelect({ cardId: 'asked', replaceSelection: true })
  await raise(CARD_EVENT.ADD_POLL, { pollId: 'p' })
  const shown = manager.getCurrentCard()!
  // In all three rows the new poll is a bubble on the card that is now shown; the rows differ in
  // which card that is.
  expect(shown.components.map(({ blob }) => blob.bubbleMetadata?.pollId)).toEqual(['p'])
  // A new card has an id that can't be foreseen, so it is written as `new`. If the shown card is
  // `asked` itself, the outline stays as it is.
  expect(outline(manager.lesson).replace(shown.id, shown.id === 'asked' ? 'asked' : 'new')).toBe(cards)
})

test('the steps to undo outlast a lost connection, and leave what others have done in that time', async () => {
  const { manager, raise } = open()
  await raise(CARD_EVENT.ADD, { cardType: 'TEACHER', index: 1, card: { id: 'own' } })
  // Both go to index 1, so `used` ends up before `own`: `A used own a1(s1) a2 B b1`.
  await raise(CARD_EVENT.ADD, { cardType: 'TEACHER', index: 1, card: { id: 'used' } })
  await raise(CARD_EVENT.REMOVE, card('b1'))
  const stored = comparable(manager.lesson)
  const message = { type: 'componentCreate', data: { cardId: 'used', component: box('theirs') } } as const
  const before = manager.lesson
  // The reload is played by hand. The link gets the stored lesson with a co-editor's box on
  // `used`, and `noteReload` compares the cards of before and after to find that change.
  manager.link.lesson = applyLessonMessage(stored, message)
  manager.history.noteReload(before, manager.lesson)

  // `EditHistory` puts new lists in place of its old ones, so the loop walks the three steps that
  // were there at the start. They bring `b1` back, leave `used` for the sake of the box on it, and
  // take `own` away.
  for (const _ of manager.undo) await raise(CARD_EVENT.HISTORY_CHANGE)
  expect(outline(manager.lesson)).toBe('A used a1(s1) a2 B b1')
})

test('an edit copies only its path, stamps its card, and tells the page once', async () => {
  const { manager, raise, onChange } = open()
  // Whatever the start itself tells the page is over and cleared before the edit, so that exactly
  // one call can be counted.
  await manager.started
  const before = manager.lesson
  onChange.mockClear()
  await raise(COMPONENT_EVENT.STYLES_UPDATE, { component: { id: 'one' }, changes: { styles: fill('blue') } })

  const { cards } = manager.lesson
  // The cards are compared by identity. Only `a1` at index 1 is a new object, and within it the
  // untouched component `two` is still the old one. A view that compares by identity can so skip
  // what hasn't changed.
  expect(cards.map((one, index) => one === before.cards[index])).toEqual([true, false, true, true, true])
  expect(cards[1]?.components[1]).toBe(before.cards[1]?.components[1])
  expect(cards[1]?.lastModified).toBeDefined()
  expect(onChange).toHaveBeenCalledOnce()
  expect(manager.getCardRendererMessages()).toMatchObject([{ type: COMPONENT_EVENT.STYLES_UPDATE, cardId: 'a1' }])
})

test('the events of one turn are one step, a measured size is none, and a new edit empties redo', async () => {
  const { manager, raise } = open()
  // Goes round `raise`, which would move the clock and close the step after each call.
  const remove = (id: string) =>
    manager.handleComponentEvent({ type: COMPONENT_EVENT.REMOVE, data: { component: { id } } })
  await remove('one')
  await remove('two')
  // Now the timer runs that closes the step, with both removals in it.
  await vi.advanceTimersByTimeAsync(1)
  await raise(
    COMPONENT_EVENT.STYLES_UPDATE,
    { component: { id: 'four' }, changes: { styles: fill('blue') } },
    { skipHistory: true },
  )
  expect(manager.undo).toHaveLength(1)

  // One undo brings `one` and `two` back in their old order before `ink`. The blue of `four` was
  // stored without a step, so it stays.
  await manager.changeHistory()
  expect(findCardById(manager.lesson, 'a1')?.components.map(({ id }) => id)).toEqual(['one', 'two', 'ink'])
  expect(findComponentById(manager.lesson, 'four')?.styles.fill).toBe('blue')
  // `record` empties the redo list with a new edit, as the steps in it were made for a lesson
  // without that edit.
  await remove('ink')
  expect(manager.hasRedo()).toBe(false)
})

test('a lesson that was only looked at, with its pages turned, has not been changed', async () => {
  const { manager, raise } = open()
  manager.startPlaying()
  const changes = { blob: [{ property: 'openPage', value: 2 }] }
  // The turned page shows in the lesson, but as it is played and no step, it doesn't count as a
  // change: `changedAt` is still unset after the playing.
  await raise(COMPONENT_EVENT.UPDATE, { component: { id: 'one' }, changes }, { isPlayed: true, skipHistory: true })
  expect(findComponentById(manager.lesson, 'one')?.blob.openPage).toBe(2)
  manager.endPlaying()
  expect(manager.changedAt).toBeUndefined()
})

test('a lesson that is played with is kept as it will be when the playing has ended', async () => {
  const { manager, raise } = open()
  // As long as nothing is played with, the lesson to be kept is the shown one itself and not a
  // copy.
  expect(manager.keptLesson).toBe(manager.lesson)
  manager.startPlaying()
  await raise(COMPONENT_EVENT.CREATE, { cardId: 'a1', component: { id: 'new', type: 'shape' } })
  // Adding a shape isn't taken as play here, so both are still the same object.
  expect(manager.keptLesson).toBe(manager.lesson)
  const typed = { blob: [{ property: 'content', value: '<p>Typed</p>' }] }
  // A new colour counts as play and typed text as an edit, so of the two changes to `two` only the
  // text is to be kept, and the fill goes back to red.
  await raise(COMPONENT_EVENT.STYLES_UPDATE, { component: { id: 'two' }, changes: { styles: fill('blue') } })
  await raise(COMPONENT_EVENT.UPDATE, { component: { id: 'two' }, changes: typed }, { typedInto: 'two' })
  await raise(COMPONENT_EVENT.REMOVE, { component: { id: 'one' } })
  await raise(CARD_EVENT.DUPLICATE, card('a2'))
  // Reads what would be kept while the playing still goes on. The reading must leave the shown
  // lesson as it is, and the end of the playing must come to the same result without moving
  // `changedAt`.
  const [shown, kept, { changedAt }] = [manager.lesson, frozen(manager.keptLesson), manager]
  expect(manager.lesson).toBe(shown)
  expect(findComponentById(kept, 'two')).toMatchObject({ styles: { fill: 'red' }, blob: { content: '<p>Typed</p>' } })
  manager.endPlaying()
  expect(comparable(kept)).toEqual(comparable(manager.lesson))
  expect(manager.changedAt).toBe(changedAt)
})

test('when the playing ends, what was removed is back in its layer, and what others have moved meanwhile stays there', async () => {
  const { manager, raise, hear } = open()
  const left = (value: number) => [{ property: 'left', value }]
  manager.startPlaying()
  await raise(COMPONENT_EVENT.REMOVE, { component: { id: 'one' } })
  await raise(COMPONENT_EVENT.STYLES_UPDATE, { component: { id: 'two' }, changes: { styles: left(700) } })
  // The page has moved `two` to 700 in play, and now a co-editor moves it to 300. The end takes
  // back only the page's own play, so 300 stays instead of the place from before.
  await hear('componentStylesUpdate', { id: 'two', styles: left(300) })
  manager.endPlaying()
  // `one` has to be the lowest of the three again, and not on top, where a component that is added
  // anew would go.
  const shown = findCardById(manager.lesson, 'a1')!.components
  expect(shown.map(({ id, styles }) => [id, styles.left])).toEqual([
    ['one', 100],
    ['two', 300],
    ['ink', undefined],
  ])
})

test('a note that was pulled off its stack before a class is kept with what is written on it, and so is the stack', async () => {
  const { manager, raise } = open({ isPresenter: true })
  // `targetId` and `actions.builder` make the note part of the stack; `pull` takes both away from
  // a note that leaves it.
  const blob = { targetId: 'place', actions: { builder: { cloneOnDrag: { enabled: true } } } }
  const stack = { ...box('first'), blob }
  const change = (id: string, changes: object, flags: object) =>
    raise(COMPONENT_EVENT.UPDATE, { component: { id }, changes }, flags)
  const pull = async (id: string, next: string, left: number) => {
    // Pulling goes in two parts, both raised as played: a copy with the id `next` takes the place
    // on the stack, then the pulled note loses what tied it there and moves to `left`. A property
    // without a value is removed.
    await raise(COMPONENT_EVENT.CREATE, { cardId: 'a2', component: { ...stack, id: next } }, { isPlayed: true })
    const removed = ['targetId', 'actions.builder'].map((property) => ({ property }))
    await change(id, { blob: removed, styles: [{ property: 'left', value: left }] }, { isPlayed: true })
  }
  await raise(COMPONENT_EVENT.CREATE, { cardId: 'a2', component: stack }, { isPlayed: false })
  manager.playground?.clear()
  await pull('first', 'second', 300)
  // Typing on the note makes it worth keeping, and with it the pull that brought it to 300.
  await change('first', { blob: [{ property: 'content', value: 'Rain' }] }, { typedInto: 'first' })
  await pull('second', 'third', 400)
  const kept = findCardById(manager.keptLesson, 'a2')!.components
  // `first` is kept at 300 with its text. `second` was pulled to 400 with nothing written on it,
  // so it is kept where the stack stands, at 100 and with its `targetId`. `third`, the copy made
  // by that second pull, isn't kept at all.
  expect(kept.map(({ id, styles, blob }) => [id, styles.left, blob.content, blob.targetId])).toEqual([
    ['first', 300, 'Rain', undefined],
    ['second', 100, undefined, 'place'],
  ])
})

test("undo leaves a co-editor's changes, drops a step whose component is gone, and waits for a card in use", async () => {
  const { manager, raise, hear } = open()
  // Three steps: a card, a colour on `one`, a colour on `two`. The co-editor then removes `two`,
  // moves `one` and goes to the card `new`, so that each undo meets a different case.
  await raise(CARD_EVENT.ADD, { cardType: 'TEACHER', index: 1, card: { id: 'new' } })
  await raise(COMPONENT_EVENT.STYLES_UPDATE, { component: { id: 'one' }, changes: { styles: fill('blue') } })
  await raise(COMPONENT_EVENT.STYLES_UPDATE, { component: { id: 'two' }, changes: { styles: fill('blue') } })
  await hear('componentRemove', { id: 'two' })
  await hear('componentStylesUpdate', { id: 'one', styles: [{ property: 'left', value: 5 }] })
  await hear('cardSelect', { id: 'new' })

  // The latest step has nothing left to act on. It is dropped instead of going to the redo list,
  // which gives 2 and 0, and a notice tells of it.
  await manager.changeHistory()
  expect([manager.undo.length, manager.redo.length]).toEqual([2, 0])
  expect(document.body.textContent).toContain(root.lesson.error.changedSince)
  await manager.changeHistory()
  // Only the fill goes back to red; `left: 5` is the co-editor's and stays.
  expect(findComponentById(manager.lesson, 'one')?.styles).toMatchObject({ fill: 'red', left: 5 })
  // A refused undo loses nothing: the step of the card stays on the undo list for a later try,
  // beside the one colour that can be redone.
  await expect(manager.changeHistory()).rejects.toBe(root.lesson.error.removeCard.otherUser)
  expect([manager.undo.length, manager.redo.length]).toEqual([1, 1])
})

test('others’ changes that come while the page draws are shown together, with time for its user in between', async () => {
  const { manager, raise, hear, onChange } = open()
  await vi.advanceTimersByTimeAsync(100)
  const shown: unknown[] = []
  // Drawing takes 500 ms here, as the clock moves on while the page is being told. `shown` notes
  // the position that each drawing found.
  onChange.mockImplementation((lesson) => {
    shown.push(findComponentById(manager.lesson, 'one')?.styles.left)
    vi.advanceTimersByTime(500)
    return lesson
  })
  const moveTo = (left: number) =>
    hear('componentStylesUpdate', { id: 'one', styles: [{ property: 'left', value: left }] })
  for (const left of [1, 2, 3]) await moveTo(left)
  // The lesson itself has all three moves at once; only the telling of the page waits.
  expect(findComponentById(manager.lesson, 'one')?.styles.left).toBe(3)
  await vi.advanceTimersByTimeAsync(400)
  // The first move was shown at once, the next two wait. After 400 ms the pause for the user still
  // lasts; after 200 more the page is told once, with the last position, so 2 is not drawn at all.
  expect(shown).toEqual([1])
  await vi.advanceTimersByTimeAsync(200)
  expect(shown).toEqual([1, 3])

  await moveTo(4)
  const own = { component: { id: 'two' }, changes: { styles: fill('blue') } }
  // An own edit that asks for no notification doesn't bring the waiting move forward, while the
  // ordinary edit after it shows the present lesson at once, 4 included.
  await raise(COMPONENT_EVENT.STYLES_UPDATE, own, { ignoreChangeNotification: true })
  expect(shown).toEqual([1, 3])
  await raise(COMPONENT_EVENT.STYLES_UPDATE, { ...own, changes: { styles: fill('green') } })
  expect(shown).toEqual([1, 3, 4])
  await moveTo(5)
  // Nor may such an edit swallow the notification that is waiting: 5 is still shown once the pause
  // is over.
  await raise(COMPONENT_EVENT.STYLES_UPDATE, own, { ignoreChangeNotification: true })
  await vi.advanceTimersByTimeAsync(2000)
  expect(shown).toEqual([1, 3, 4, 5])
})

describe('undo leaves what a co-editor has changed since, and says so', () => {
  // Makes the arguments for `raise`. Without `typedInto` each writing is a step of its own,
  // although they follow one another within the typing pause.
  const write = (content: string) =>
    [
      COMPONENT_EVENT.UPDATE,
      { component: { id: 'one' }, changes: { blob: [{ property: 'content', value: content }] } },
    ] as const
  const textOf = ({ manager }: ReturnType<typeof open>) => findComponentById(manager.lesson, 'one')?.blob.content

  test('in a text that both have written, each takes back only the own words', async () => {
    const page = open()
    await page.raise(...write('<p>Aims:</p>'))
    await page.raise(...write('<p>Aims: halves</p>'))
    // The co-editor's message carries the whole text, the page's own words included, so undo has
    // to work out whose words are whose.
    await page.hear('componentUpdate', {
      id: 'one',
      blob: [{ property: 'content', value: '<p>Aims: halves</p><p>The long <b>paragraph</b></p>' }],
    })
    await page.manager.changeHistory()
    expect(textOf(page)).toBe('<p>Aims:</p><p>The long <b>paragraph</b></p>')
    // The first undo has taken out `halves` alone. The second leaves the text as it is, and a
    // notice says so.
    await page.manager.changeHistory()
    expect(textOf(page)).toBe('<p>Aims:</p><p>The long <b>paragraph</b></p>')
    expect(document.body.textContent).toContain(root.lesson.error.changedSince)
  })

  test('words right beside those of somebody else go and come back too', async () => {
    const page = open()
    await page.raise(...write('<p>Aims:</p>'))
    await page.raise(...write('<p>Aims: halves</p>'))
    const present = '<p>Aims: halves and quarters</p>'
    await page.hear('componentUpdate', { id: 'one', blob: [{ property: 'content', value: present }] })
    // Undo cuts `halves` out from before the co-editor's `and quarters`, and redo puts it back in
    // the same place instead of at the end.
    await page.manager.changeHistory()
    expect(textOf(page)).toBe('<p>Aims: and quarters</p>')
    await page.manager.changeHistory(true)
    expect(textOf(page)).toBe(present)
  })

  test('what the page has added stays when somebody else has worked on it', async () => {
    const { manager, raise, hear } = open()
    await raise(CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, card: { id: 'new' } })
    await raise(COMPONENT_EVENT.CREATE, { cardId: 'a2', component: box('x') })
    // The co-editor changes `x` and puts a box on the card `new`. To take back either addition
    // would now delete somebody else's work with it, so both undos leave what they find.
    await hear('componentStylesUpdate', { id: 'x', styles: [{ property: 'fill', value: 'blue' }] })
    await hear('componentCreate', { cardId: 'new', component: box('theirs') })
    await manager.changeHistory()
    await manager.changeHistory()
    expect([findComponentById(manager.lesson, 'x'), findComponentById(manager.lesson, 'theirs')]).toMatchObject([
      { styles: { fill: 'blue' } },
      { id: 'theirs' },
    ])
  })

  test('what somebody else has only deleted and brought back goes', async () => {
    const { manager, raise, hear } = open()
    const components = [box('x'), box('y'), box('z')]
    await raise(COMPONENT_EVENT.BATCH_CREATE, { cardId: 'a2', components })
    const start = comparable(manager.lesson)
    // Removal and return give the same lesson as before, and the history doesn't count that as
    // work on the boxes. So one undo takes all three away; boxes that came in one batch go
    // together, unlike strokes.
    await hear('componentRemove', { id: 'x' })
    await hear('componentBatchRemove', { components: ['y', 'z'] })
    await hear('componentBatchCreate', { cardId: 'a2', components })
    expect(comparable(manager.lesson)).toEqual(start)
    await manager.changeHistory()
    expect(components.filter(({ id }) => findComponentById(manager.lesson, id))).toEqual([])
  })

  test('so does a card, but not what somebody else has put below it', async () => {
    const { manager, raise, hear } = open()
    for (const [index, id] of ['new', 'newer'].entries())
      await raise(CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2 + index, card: { id } })
    const { tracks: _, ...newer } = findCardById(manager.lesson, 'newer')!
    await hear('cardRemove', { id: 'newer' })
    await hear('cardCreate', { id: 'newer', card: newer, afterId: 'new' })
    // For a `cardCreate` the history counts only the teacher card above the new one as worked on.
    // So `newer`, which was brought back, can still be taken away, but the arrival of `theirs`
    // marks `new`, which has to stay with it.
    await hear('cardCreate', { id: 'theirs', card: { id: 'theirs', type: 'STUDENT', teacherCard: { id: 'new' } } })
    expect(outline(manager.lesson)).toBe('A a1(s1) new(theirs) newer a2 B b1')
    await manager.changeHistory()
    await manager.changeHistory()
    expect(outline(manager.lesson)).toBe('A a1(s1) new(theirs) a2 B b1')
  })

  test('a card stays with the student card below it that somebody else has worked on', async () => {
    const { manager, raise, hear } = open()
    await raise(CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, card: { id: 'new' } })
    const below = (await raise(CARD_EVENT.ADD, { cardType: 'STUDENT', parentId: 'new' })) as Card
    // This marks the student card but not `new`: the history notes the card of a component and no
    // card above that. So the undo that would remove `new` has to look at the cards below it too.
    await hear('componentCreate', { cardId: below.id, component: box('theirs') })
    await manager.changeHistory()
    await manager.changeHistory()
    expect(outline(manager.lesson)).toBe(`A a1(s1) new(${below.id}) a2 B b1`)
  })

  test('a new card that somebody else has put below another one and worked on stays there', async () => {
    const { manager, raise, hear } = open()
    await raise(CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, card: { id: 'new' } })
    // The page's step was to add a teacher card, but by now `new` is a student card below `a2`.
    // With the co-editor's box on it, undo must neither remove it nor pull it back up.
    await hear('swapTeacherToStudent', { cardId: 'new', to: 'a2' })
    await hear('componentCreate', { cardId: 'new', component: box('theirs') })
    await manager.changeHistory()
    expect(outline(manager.lesson)).toBe('A a1(s1) a2(new) B b1')
  })

  test('a card that was only moved goes back, with what somebody else has put on it', async () => {
    const { manager, raise, hear } = open()
    await raise(CARD_EVENT.SWAP_TEACHER_TO_STUDENT, { ...card('a2'), to: 'b1' })
    // Moving a card puts nothing new into the lesson, so taking the move back destroys nothing,
    // and the co-editor's box travels along. That sets it apart from the additions above.
    await hear('componentCreate', { cardId: 'a2', component: box('theirs') })
    await manager.changeHistory()
    expect(outline(manager.lesson)).toBe('A a1(s1) a2 B b1')
    expect(findCardById(manager.lesson, 'a2')?.components).toMatchObject([{ id: 'theirs' }])
  })

  test('a ratio is taken back exactly, whatever a co-editor has added to the cards', async () => {
    const { manager, raise, hear } = open()
    await raise(LESSON_EVENT.CARD_RATIO_CHANGED, { cardAspectRatio: '16:9' })
    // The box comes after the change of ratio, so the step holds no earlier place for it and undo
    // has to convert it: from 1080 to less than 700. `one`, in contrast, gets back exactly the
    // values it had, without loss from converting there and back.
    await hear('componentCreate', {
      cardId: 'a1',
      component: box('theirs', { styles: { left: 1080, top: 0, width: 200, height: 100 } }),
    })
    await manager.changeHistory()
    expect(findComponentById(manager.lesson, 'one')).toEqual(findComponentById(sampleLesson(), 'one'))
    expect(findComponentById(manager.lesson, 'theirs')?.styles.left).toBeLessThan(700)
  })

  test('after a new ratio, steps fit the cards as they are now', async () => {
    const { manager, raise, hear } = open()
    const moveTo = (left: number) =>
      raise(COMPONENT_EVENT.STYLES_UPDATE, {
        component: { id: 'four' },
        changes: { styles: [{ property: 'left', value: left }] },
      })
    await moveTo(0)
    await raise(CARD_EVENT.REMOVE, card('a2'))
    // Both steps were made at the old ratio, so the sizes and places in them were measured on
    // cards of another width.
    await hear('lessonAspectRatioUpdate', { styles: { cardAspectRatio: '21:9' } })
    await manager.changeHistory()
    // At 21:9 a height of 720 gives a width of 720 × 21 / 9 = 1680, so the removed card returns in
    // the present size and not in the recorded one.
    expect(findCardById(manager.lesson, 'a2')?.styles).toMatchObject({ width: 1680, height: 720 })
    const { left } = findComponentById(manager.lesson, 'four')!.styles
    await manager.changeHistory()
    // The old place of `four` is likewise put into the new measure, well to the right of where the
    // move had brought it.
    expect(findComponentById(manager.lesson, 'four')!.styles.left).toBeGreaterThan(Number(left) + 100)
  })
})

test("a dark background frees the theme's titles of their dark colour", async () => {
  // The theme gives titles the colour #3d2b57. Of the two titles below, the first has just that
  // colour written into its text, the second has another.
  const title = { fontColor: '#3d2b57', placeholder: 'titleTpl' }
  const theme = { id: 'light', content: { title: { elements: { title } } } }
  const text = (color: string) => `<p><span style="color:${color}">Fractions</span></p>`
  const components = ['#3d2b57', '#aa0000'].map((color, index) =>
    box(`title${index}`, { type: 'text', elementType: 'title', blob: { content: text(color) } }),
  )
  const lesson = sampleLesson()
  // The layout `title` links the card with the entry of that name in the theme.
  lesson.cards[2] = { ...lesson.cards[2]!, layoutName: 'title', components: components.map(openComponent) }
  const { manager, raise } = open({ lesson: { ...lesson, theme } })
  await raise(CARD_EVENT.CHANGE_BACKGROUND, { ...card('a2'), styles: { backgroundColor: 'black' } })
  const contents = () => findCardById(manager.lesson, 'a2')!.components.map(({ blob }) => blob.content)
  // Only the colour that is the theme's own is taken out of the text. #aa0000 was set for this
  // text and stays, whatever the background; undo gives the first title its colour back.
  expect(contents()).toEqual([expect.not.stringContaining('color:'), text('#aa0000')])
  await manager.changeHistory()
  expect(contents()).toEqual([text('#3d2b57'), text('#aa0000')])
})

test("a hint on the teacher's own background has the colour that the words will have", async () => {
  const title = { fontColor: '#3d2b57', placeholder: 'titleTpl', placeholderColor: '#8a8698' }
  // On the theme's own background a hint would be #8a8698 and a title #3d2b57.
  const theme = { id: 'light', name: 'Light', content: { title: { elements: { title } } } }
  vi.spyOn(LessonPersistence, 'getThemeById').mockResolvedValue(theme)
  vi.spyOn(LessonPersistence, 'createTheme').mockResolvedValue('own')
  const { manager, raise } = open()
  // With an object in place of an id, the background becomes a theme of the teacher's own, stored
  // by `createTheme` under the id `own`. Hints on a card that is added afterwards inherit their
  // colour instead of taking the theme's.
  await raise(LESSON_EVENT.THEME_CHANGED, { themeId: { backgroundColor: 'steelblue' } })
  await raise(CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, card: { id: 'new', layoutName: 'title' } })
  const [hint] = findCardById(manager.lesson, 'new')!.components
  expect(hint!.blob.content).toContain('<span style="color: inherit;">Click to add a title</span>')
})

test('undo passes over what was typed and deleted again at once', async () => {
  const { manager, raise } = open()
  const type = (value: string) =>
    raise(
      COMPONENT_EVENT.UPDATE,
      { component: { id: 'one' }, changes: { blob: [{ property: 'content', value }] } },
      { typedInto: 'one' },
    )
  await type('<p>Aims</p>')
  await raise(COMPONENT_EVENT.REMOVE, { component: { id: 'two' } })
  // The removal lies in between, so this typing can't join the first step. It begins another,
  // which the next line ends with the very text it began with.
  await type('<p>Aimss</p>')
  await type('<p>Aims</p>')
  // The latest step has no effect that could be seen, so one press goes on to the removal and
  // brings `two` back.
  await manager.changeHistory()
  expect(findComponentById(manager.lesson, 'two')).toBeDefined()
})

test('undo shows the card that it changes', async () => {
  const { manager, raise } = open()
  await raise(COMPONENT_EVENT.REMOVE, { component: { id: 'four' } })
  // `four` is on `b1`. The test leaves that card before the undo and again before the redo, to
  // show that both turn to it.
  await manager.cardSelect({ cardId: 'a1' })
  await manager.changeHistory()
  expect(manager.getCurrentCard()?.id).toBe('b1')
  await manager.cardSelect({ cardId: 'a1' })
  await manager.changeHistory(true)
  expect(manager.getCurrentCard()?.id).toBe('b1')
})

// A row is an event, its data and the text with which it is rejected. The co-editor is on `s1` and
// has the themes open, so removing `a1` is refused because of the student card below it.
test.each<[string, EditData, string]>([
  [CARD_EVENT.REMOVE, {}, root.lesson.error.removeCard.cardNotFound],
  [CARD_EVENT.REMOVE, card('A'), root.lesson.error.removeCard.generic],
  [CARD_EVENT.REMOVE, card('a1'), root.lesson.error.removeCard.otherUser],
  [CARD_EVENT.RESET, { cardId: 's1' }, root.lesson.error.removeCard.otherUser],
  [CARD_EVENT.ACTIVATE_TOOL, { toolName: TOOL_NAME.THEME }, root.lesson.error.theme.otherUser],
  [CARD_EVENT.ACTIVATE_TOOL, { toolName: 'saw' }, 'not sure how to activate tool panel: saw'],
  [CARD_EVENT.ADD_DRIVE_ITEM, { cardId: 'a1', item: { objectType: 'FOLDER' } }, root.lesson.error.unsupportedItem],
  [LESSON_EVENT.SELECT_CARD_NOTE, {}, 'not sure how to handle: lesson:select_card_note'],
])('%s %j is refused, and leaves no trace', async (type, data, text) => {
  const { manager, raise, hear, sent } = open()
  await hear('cardSelect', { id: 's1' })
  await hear('lessonThemeSelect', { selected: true })
  await expect(raise(type, data)).rejects.toBe(text)
  // The refusal comes before anything is touched: the lesson is as it began, no step was recorded
  // and nothing was sent.
  expect([comparable(manager.lesson), manager.undo, sent]).toEqual([sampleLesson(), [], []])
})

test.each([CARD_EVENT.ADD_DRIVE_ITEM, LESSON_EVENT.ADD_DRIVE_ITEM_IN_NEW_CARD])(
  'a game fills a wide card after %s',
  async (type) => {
    const { manager, raise } = open()
    await raise(LESSON_EVENT.CARD_RATIO_CHANGED, { cardAspectRatio: '16:9' })
    await raise(type, { cardId: 'a1', item: { objectType: 'LEARNINGACTIVITY', objectId: 'game' } })
    // The game is found by what it holds, since its id is new and one of the two events puts it on
    // a new card.
    const game = manager.lesson.cards.flatMap((card) => card.components).find(({ blob }) => blob.learningActivityId)
    // At 16:9 the card is 1280 by 720, and the game covers all of it from the corner.
    expect(game?.styles).toMatchObject({ left: 0, top: 0, width: 1280, height: 720 })
  },
)

test('what comes from the drive is selected, to be moved and sized', async () => {
  const { manager, raise } = open()
  await manager.cardSelect({ cardId: 'a2' })
  await raise(CARD_EVENT.ADD_DRIVE_ITEM, { cardId: 'a2', item: { resourceType: 'IMAGE', id: 'photo' } })
  // The test has chosen only the card; the selection of the picture is made by adding it.
  expect(manager.getCurrentComponents()).toMatchObject([{ type: 'image' }])
})

test('sounds are players in free places, and a document leaves them in sight', async () => {
  const { manager, raise } = open()
  const item = { resourceType: 'AUDIO', id: 'bell' }
  for (let count = 0; count < 2; count++) await raise(CARD_EVENT.ADD_DRIVE_ITEM, { cardId: 'a2', item })
  const sounds = manager.lesson.cards.flatMap((card) => card.components).filter(({ type }) => type === 'audio')
  // The first player reaches from 50 to 50 + 54 = 104. The second begins 16 below that, at 120,
  // and ends at 174, which is why the document may not begin above 174.
  expect(sounds.map(({ styles }) => styles)).toMatchObject([
    { left: 50, top: 50, width: 400, height: 54 },
    { left: 50, top: 120, width: 400, height: 54 },
  ])
  await raise(CARD_EVENT.ADD_DRIVE_ITEM, { cardId: 'a2', item: { resourceType: 'DOCUMENT', id: 'sheet' } })
  const sheet = manager.lesson.cards.flatMap((card) => card.components).find(({ type }) => type === 'document')
  expect(sheet!.styles.top).toBeGreaterThanOrEqual(174)
})

test('a picture that is still being stored when the lesson is left comes to it all the same, and holds nothing there', async () => {
  const steps: string[] = []
  const { manager, raise } = open({
    DataTransmitter: class {
      /**
       * Only the order of sending and closing matters here, so nothing is passed back to the
       * receiver.
       */
      transmit = ({ type }: CollabMessage) => void steps.push(type!)
      destroy = () => void steps.push('closed')
    },
  })
  const { promise, resolve } = withResolvers<void>()
  // `_focusOnCreate` asks for the new picture to be selected, which in a lesson that was left
  // would hold it against others.
  const picture = { type: 'image', _focusOnCreate: true }
  // `note` tells of an edit that is still on its way. `destroy` comes before the picture is stored
  // and so has to wait with closing the connection.
  const adding = comingEdits.note(
    promise.then(() => raise(COMPONENT_EVENT.CREATE, { cardId: 'a1', component: picture })),
  )
  manager.destroy()
  resolve()
  await adding
  // The picture goes out before the transmitter closes, and no selection goes out with it.
  expect(steps).toEqual(['componentCreate', 'closed'])
})

test('a page whose card a co-editor removes moves to a neighbour', async () => {
  const { manager, hear } = open()
  await manager.cardSelect({ cardId: 'a2' })
  await hear('cardRemove', { id: 'a2' })
  // `a2` had `a1` before it and the segment `B` behind it; the page goes to `a1`. The active cards
  // are checked as well, so that the removed one doesn't linger there.
  expect(manager.getActiveCards().map(({ id }) => id)).toEqual(['a1'])
  expect(manager.getCurrentCard()?.id).toBe('a1')
})

test('whoever signs in again over the page is still on the same card, in the same text', async () => {
  const { manager, raise } = open()
  const sessionId = vi.spyOn(UserContext, 'collaborationSessionId')
  onTestFinished(() => sessionId.mockRestore())
  const signIn = (id: string) => {
    sessionId.mockReturnValue(id)
    // The state that comes with a sign-in is empty and the session id is new, so the page has to
    // carry its card and its selection over from the old id by itself.
    manager.presence.welcome(CollabStateHelper.create())
  }
  signIn('first')
  await manager.cardSelect({ cardId: 'a1' })
  await raise(COMPONENT_EVENT.SELECT, { cardId: 'a1', component: [{ id: 'two' }] })
  signIn('second')
  const places = [manager.getActiveCards(), manager.getCurrentComponents()]
  expect(places.map((records) => records.map(({ id }) => id))).toEqual([['a1'], ['two']])
})

test.each([
  ['a board stays on its card while a colleague presents the lesson', false, 'theirs', 'a1'],
  ['a board goes on where the teacher’s phone is', false, 'own', 'b1'],
  ['a phone goes to its teacher’s board, whatever a colleague has chosen since', true, 'theirs', 'a2'],
])('%s', async (_, isRemote, presenter, shown) => {
  const userId = vi.spyOn(UserContext, 'userId').mockReturnValue('me')
  onTestFinished(() => userId.mockRestore())
  const { manager, sent } = open({ isPresenter: true, isRemote })
  // The `false` keeps this choice from being sent, so that the message after the welcome is the
  // only one in `sent`.
  await manager.cardSelect({ cardId: 'a1' }, false)
  // `own` is a session of the same person on another device, `theirs` that of a colleague.
  const users = { own: { globalId: 'me' }, theirs: { globalId: 'colleague' } }
  let state = CollabStateHelper.join(CollabStateHelper.create(), users as never)
  // For the phone, the teacher's board is on `a2` before the colleague chooses `b1`. The later
  // choice must not win, as it is another person's.
  if (isRemote) state = CollabStateHelper.updateCardSelectionState(state, 'a2', 'own', true)
  state = CollabStateHelper.apply(state, { type: 'cardSelect', data: { id: 'b1', sync: true } }, presenter)
  manager.presence.welcome(state)
  expect(manager.getCurrentCard()?.id).toBe(shown)
  // Whoever comes to another device leads it nowhere: it may be the teacher's builder, and her board elsewhere.
  const hasCome = shown !== 'a1'
  expect(manager.presence.isFollowing).toBe(hasCome)
  expect(sent).toMatchObject([{ type: 'cardSelect', data: { id: shown, isFollowing: hasCome } }])
})

test('a board that goes after its teacher’s phone tells where it is, and no device goes after that', async () => {
  const userId = vi.spyOn(UserContext, 'userId').mockReturnValue('me')
  onTestFinished(() => userId.mockRestore())
  const lesson = { ...sampleLesson(), editAccess: false }
  const { presence, getCurrentCard } = open({ isPresenter: true, isLocalApp: false, lesson }).manager
  const announce = vi.spyOn(presence, 'announce')
  // Speaks straight to `presence` as the phone of the same user: `from.id` is the mocked user id,
  // while signature and token are those of another device.
  const hear = (data: object) =>
    presence.receive(
      new CollabMessage({ type: 'cardSelect', data, from: { id: 'me' }, signature: 'phone', collaborationToken: 'p:' }),
    )
  hear({ id: 'a2', sync: true })
  expect(announce).toHaveBeenCalledExactlyOnceWith(
    { type: 'cardSelect', data: expect.objectContaining({ id: 'a2', sync: true, isFollowing: true }) },
    true,
  )
  // A message with the mark `isFollowing` moves nobody. If it did, two devices of one teacher
  // could send each other to and fro without end.
  hear({ id: 'b1', sync: true, isFollowing: true })
  expect([getCurrentCard()?.id, presence.isFollowing, announce.mock.calls.length]).toEqual(['a2', true, 1])
  // A choice that is made on the board itself ends the following.
  presence.selectCard({ cardId: 'a1' })
  expect(presence.isFollowing).toBe(false)
})

test('a remote control whose class has ended is on no card, until its teacher leafs on it', async () => {
  const lesson = { ...sampleLesson(), editAccess: false }
  const { presence } = open({ isPresenter: true, isRemote: true, isLocalApp: false, lesson }).manager
  presence.selectCard({ cardId: 'b1' })
  const announce = vi.spyOn(presence, 'announce')
  presence.stepAside(true)
  // Neither a move that only follows another device nor the welcome after a sleep may put the
  // phone back on a card; that takes a choice of its teacher.
  presence.selectCard({ cardId: 'a1', isFollowing: true })
  // The phone has slept.
  presence.welcome(CollabStateHelper.create())
  presence.selectCard({ cardId: 'a2' })
  // The second argument of `announce` says whether the message is really sent, and counts as true
  // if it is left out. What was sent is the leaving of `b1` and then the chosen `a2`, with nothing
  // in between.
  const told = announce.mock.calls.flatMap(([{ data }, isSent = true]) => (isSent ? [data] : []))
  expect(told).toMatchObject([{ id: 'b1', selected: false }, { id: 'a2' }])
})

test('before a class, what is typed, drawn and erased goes into the lesson, and moved pieces and covers are played with', async () => {
  const lesson = { ...sampleLesson(), editAccess: false }
  const { manager, raise } = open({ isPresenter: true, isLocalApp: false, lesson })
  // `played` on what goes to the link tells whether an edit belongs to the lesson or only to the
  // playing.
  const send = vi.spyOn(manager.link, 'send')
  const ink = { ...box('stroke'), type: 'scribble' }
  // A removal brings the component along and with it the type: the erased stroke counts as an
  // edit, the removed box further down as play.
  const [cover, stroke] = [{ ...box('cover'), type: 'revealer' }, { component: ink }]
  const styles = { changes: { styles: [{ property: 'left', value: 5 }] } }
  const blob = { changes: { blob: [{ property: 'content', value: '<p>Typed</p>' }] } }
  await raise(COMPONENT_EVENT.BATCH_CREATE, { cardId: 'a1', components: [ink] })
  await raise(COMPONENT_EVENT.UPDATE, { component: { id: 'one' }, ...blob })
  await raise(COMPONENT_EVENT.REMOVE, stroke)
  await raise(COMPONENT_EVENT.CREATE, { cardId: 'a1', component: cover })
  await raise(COMPONENT_EVENT.STYLES_UPDATE, { component: { id: 'one' }, ...styles })
  await raise(COMPONENT_EVENT.REMOVE, { component: box('two') })
  // In the order of the events: stroke drawn, text typed and stroke erased are edits; cover added,
  // box moved and box removed are play.
  expect(send.mock.calls.map(([message]) => message.played)).toEqual([false, false, false, true, true, true])
})

test('a builder that is opened, finds its way back or loses its card leaves the board where it is, and a chosen card leads it', async () => {
  const { manager, hear, sent } = open()
  await manager.setDefaultCardSelection()
  manager.presence.welcome(CollabStateHelper.create())
  await manager.cardSelect({ cardId: 'a2' })
  await hear('cardRemove', { id: 'a2' })
  const moves = sent.filter(({ type }) => type === 'cardSelect').map(({ data }) => data)
  const [unchosen, chosen] = [{ isFollowing: true }, { id: 'a2', isFollowing: undefined }]
  // The four moves are the opening, the welcome, the chosen `a2` and the neighbour after its
  // removal. `isFollowing` marks the three that nobody chose, so that they don't lead a board
  // away.
  expect(moves).toMatchObject([unchosen, unchosen, chosen, unchosen])
})

test('a board and a phone that choose a card at once end on the same', async () => {
  const userId = vi.spyOn(UserContext, 'userId').mockReturnValue('me')
  onTestFinished(() => userId.mockRestore())
  const lesson = { ...sampleLesson(), editAccess: false }
  const { presence, getCurrentCard } = open({ isPresenter: true, isLocalApp: false, lesson }).manager
  const passedOn = withResolvers<undefined>()
  // The board's own announcement hangs until the test lets it through, as if it were still on its
  // way.
  vi.spyOn(presence, 'announce').mockReturnValueOnce(passedOn.promise)
  const data = { id: 'b1', sync: true }
  const hearPhone = () =>
    presence.receive(
      new CollabMessage({ type: 'cardSelect', data, from: { id: 'me' }, signature: 'phone', collaborationToken: 'p:' }),
    )
  presence.selectCard({ cardId: 'a2' })
  hearPhone()
  // The board holds on to `a2` while its own choice is under way. The phone will hear of `a2`
  // after having chosen `b1`, so both end there; if the board gave way now, the two would only
  // swap cards.
  expect(getCurrentCard()?.id).toBe('a2')
  passedOn.resolve(undefined)
  await passedOn.promise
  // One more turn lets what `presence` does after the announcement run first. From then on the
  // phone's message is a new choice, and the board follows it to `b1`.
  await Promise.resolve()
  hearPhone()
  expect(getCurrentCard()?.id).toBe('b1')
})

test('held notes open when their holder lets go, and then follow the teacher from card to card', async () => {
  const { manager, raise, hear, sent, onActiveToolChanged } = open()
  await hear('cardNoteSelect', { id: 'a1', selected: true })
  // Not awaited, since the opening is held up for as long as the co-editor has the notes of `a1`.
  const opening = raise(CARD_EVENT.ACTIVATE_TOOL, { toolName: TOOL_NAME.CARD_NOTES, ...card('a1') })
  // Letting go of other notes, those of `b1`, must not open these. The filter below leaves out
  // calls that name no tool, as they open nothing.
  await hear('cardNoteSelect', { id: 'b1', selected: false })
  expect([sent, onActiveToolChanged.mock.calls.filter(([tool]) => tool)]).toEqual([[], []])

  await hear('cardNoteSelect', { id: 'a1', selected: false })
  await opening
  expect(onActiveToolChanged).toHaveBeenLastCalledWith(TOOL_NAME.CARD_NOTES, expect.objectContaining({ id: 'a1' }))
  await raise(CARD_EVENT.SELECTION_CHANGE, card('a2'))
  // The notes let go of `a1` before they take `a2`, so one session holds the notes of a single
  // card at a time.
  expect(sent.filter(({ type }) => type === 'cardNoteSelect').map(({ data }) => data)).toMatchObject([
    { id: 'a1', selected: true },
    { id: 'a1', selected: false },
    { id: 'a2', selected: true },
  ])
  expect(manager.getToolSelections()).toEqual({ a2: { notes: manager.getUserSessionId() } })
})

test('what a teacher has left selected on another device is free on this one', async () => {
  const { manager, hear } = open()
  await manager.setDefaultCardSelection()
  const me = manager.getUserSessionId()
  await hear('componentSelect', { cardId: 'a1', components: ['one'], selected: true })
  // At first the two sessions are two persons, and the selection on `a1` counts as somebody
  // else's. Then `other` turns out to be `maya` as well, and the same selection no longer counts.
  await hear('lessonJoin', { [me]: { globalId: 'maya' }, other: { globalId: 'ravi' } })
  expect(Object.keys(manager.getOtherUserComponentSelections())).toEqual(['a1'])
  await hear('lessonJoin', { other: { globalId: 'maya' } })
  expect(manager.getOtherUserComponentSelections()).toEqual({})
})

test('co-editors of one name are told apart, but not from their own other device', async () => {
  const { manager, hear } = open()
  const ben = { firstName: 'Ben', lastName: 'Castillo' }
  await hear('lessonJoin', {
    phone: { ...ben, globalId: 'b', userName: 'ben' },
    laptop: { ...ben, globalId: 'b', userName: 'ben' },
  })
  // Users without a name are dropped, so only the Bens are compared.
  const namesOf = () => manager.getUsers().map(formatUserFullname).filter(Boolean)
  // Both sessions have the same `globalId`, so this is one person on two devices and there is
  // nobody to tell apart.
  expect(namesOf()).toEqual(['Ben Castillo', 'Ben Castillo'])
  // A second Ben with another `globalId` makes the name ambiguous, and all three entries get their
  // user name, the two that were there before included.
  await hear('lessonJoin', { other: { ...ben, globalId: 'b2', userName: 'ben2' } })
  expect(namesOf()).toEqual(['Ben Castillo (ben)', 'Ben Castillo (ben)', 'Ben Castillo (ben2)'])
  // Students learn no user names.
  const isStudent = vi.spyOn(UserContext, 'isStudent').mockReturnValue(true)
  onTestFinished(() => isStudent.mockRestore())
  // The names are worked out anew when somebody leaves. Two persons of one name are still there,
  // the phone's and the other, but a student sees them without user names.
  await hear('lessonLeave', { laptop: {} })
  expect(namesOf()).toEqual(['Ben Castillo', 'Ben Castillo'])
})

test("an unselect frees only its sender's components, and a leave all of them", async () => {
  const { manager, raise, hear } = open()
  await manager.setDefaultCardSelection()
  // Selected as `two`, `one`, but read back below in the order of the card.
  await raise(COMPONENT_EVENT.SELECT, { cardId: 'a1', component: [{ id: 'two' }, { id: 'one' }] })
  await hear('componentSelect', { cardId: 'a1', components: ['one', 'ink'], selected: true })
  // The co-editor also names `two`, which only this page holds. That must not cost the page its
  // selection; of the co-editor's own `one` and `ink`, `ink` remains.
  await hear('componentSelect', { components: ['one', 'two'], selected: false })
  expect(manager.getCurrentComponents().map(({ id }) => id)).toEqual(['one', 'two'])
  expect(Object.keys(manager.getOtherUserComponentSelections().a1!)).toEqual(['ink'])
  await hear('lessonLeave', { other: {} })
  expect(manager.getOtherUserComponentSelections()).toEqual({})
})

test('a reset gives the card back as it was when it became current, to co-editors too, and one undo takes it back', async () => {
  const { manager, raise, sent } = open()
  // Makes `a1` the current card, and what it is at this moment is what the reset goes back to.
  await manager.setDefaultCardSelection()
  await raise(COMPONENT_EVENT.REMOVE, { component: { id: 'one' } })
  await raise(COMPONENT_EVENT.CREATE, { cardId: 'a1', component: box('new') })
  await raise(CARD_EVENT.ANCHOR_ALL, card('a1'))
  await raise(LESSON_EVENT.CARD_NOTE_CHANGED, { cardId: 'a1', notes: 'x' })
  const before = comparable(manager.lesson)
  await raise(CARD_EVENT.RESET, { cardId: 'a1' })
  expect(comparable(manager.lesson)).toEqual(sampleLesson())
  // Co-editors get there by messages alone: applied to the first lesson, all that was sent has to
  // end at that same lesson again.
  expect((comparable(sent) as LessonMessage[]).reduce(applyLessonMessage, sampleLesson())).toEqual(sampleLesson())
  // The reset is one step although it takes back four edits, so a single undo brings all four
  // again.
  await manager.changeHistory()
  expect(comparable(manager.lesson)).toEqual(before)
})

test("a new component goes in front, takes the focus it asks for, and is sent without the page's own keys", async () => {
  const { manager, raise, sent } = open()
  await manager.setDefaultCardSelection()
  // `_localPath` and, on the component, `_focusOnCreate` are keys of the page alone. `__groups`,
  // with two underscores, belongs to the lesson and is sent.
  const blob = { __groups: [], _localPath: '/x' }
  const component = { type: 'text', _focusOnCreate: true, styles: { width: '100%' }, blob }
  const created = await raise(COMPONENT_EVENT.CREATE, { cardId: 'a1', component })
  expect(manager.getCurrentComponents()).toEqual([created])
  // The page's own component still has the whole blob with `_localPath`; only the message goes
  // without it.
  expect(created).toMatchObject({ ordinal: 30, blob })
  expect(Object(sent.find(({ type }) => type === 'componentCreate')?.data).component).toEqual({
    id: expect.any(String),
    type: 'ddb385b7c54c47e4b14e1791d014c390',
    ordinal: 30,
    styles: { width: '100%' },
    blob: { __groups: [] },
  })
})

test('a running poll gets one card, the next a bubble on it; a whiteboard starts anew with its first card', async () => {
  const { manager } = open({ isWhiteboard: true, lesson: { ...sampleLesson(), styles: { width: 1920, height: 1080 } } })
  await manager.setDefaultCardSelection()
  // `p1` comes twice and must give one bubble only; `p2` joins it on the same card.
  for (const id of ['p1', 'p1', 'p2'])
    await manager.updatePollCardWithSession({ sessionActivity: { id, questionSetMode: 'Poll' } })
  // `a1` was current, so the poll's card stands right behind it, at index 2 and in the segment
  // `A`.
  const poll = manager.lesson.cards[2] as Card
  expect(poll).toMatchObject({ type: 'POLL', segment: { id: 'A' }, styles: { width: 1920, backgroundColor: '' } })
  expect(poll.components.map(({ blob }) => blob.bubbleMetadata?.pollId)).toEqual(['p1', 'p2'])
  // Back to the first card, so that `startAsPollResults` has to find the poll's card by itself.
  await manager.setDefaultCardSelection()
  await manager.startAsPollResults()
  expect(manager.getCurrentCard()).toBe(poll)

  // The answer holds `fresh`, which becomes both the id of the new lesson and its container
  // folder.
  vi.stubGlobal('fetch', async () => Response.json({ data: ['fresh'] }))
  await manager.resetAsWhiteboard()
  vi.unstubAllGlobals()
  // The list has to match in length too: there is one card, `A`, and it isn't selected.
  expect(manager.lesson).toMatchObject({ id: 'fresh', lessonContainerFolder: 'fresh', cards: [{ id: 'A' }] })
  expect(manager.getCurrentCard()).toBeUndefined()
})

test('the next class finds no poll of the one before on a whiteboard, and its own get a card of their own', async () => {
  const { manager } = open({ isWhiteboard: true })
  // Reports on a class; without an `id` no poll is running in it.
  const ask = (sessionToken: string, id?: string) =>
    manager.updatePollCardWithSession({
      sessionToken,
      sessionActivity: id ? { id, questionSetMode: 'Poll' } : undefined,
    })
  const polls = () => manager.pollCards.map((card) => card.components.map(({ blob }) => blob.bubbleMetadata?.pollId))
  await manager.setDefaultCardSelection()
  await ask('first', 'p1')
  expect(polls()).toEqual([['p1']])
  await ask('second')
  expect(polls()).toEqual([])
  await ask('second', 'p2')
  expect(polls()).toEqual([['p2']])
  // Going back to the first class shows its poll again, so the card was only passed over while
  // another class was on, and not removed.
  await ask('first')
  expect(polls()).toEqual([['p1']])
})

test('names beside answers stay on a whiteboard for one class, and go before the next', async () => {
  const isNamedFor = async (sessionToken: string) => {
    // Each call opens a new controller, as when the board is loaded anew; within one class the
    // choice of the teacher has to outlast that.
    await open({ isWhiteboard: true }).manager.updatePollCardWithSession({ sessionToken })
    return LessonSessionStore.showNames
  }
  await isNamedFor('first')
  LessonSessionStore.setShowNames(true)
  expect([await isNamedFor('first'), await isNamedFor('second')]).toEqual([true, false])
})

// From `a2`, NEXT passes over the segment `B` and PREV over the student card `s1`. A card that is
// named outright may be of either kind: `card-s1` leads to `s1` without the prefix, and `cardID`
// to the segment `B`.
test.each<[EditData, string]>([
  [{ type: 'NEXT' }, 'b1'],
  [{ type: 'PREV' }, 'a1'],
  [{ type: 'LAST' }, 'b1'],
  [{ type: 'CARD', cardId: 'card-s1' }, 's1'],
  [{ cardID: 'B' }, 'B'],
])('navigating by %j from a2 leads to %s', async (data, id) => {
  const { manager, raise } = open()
  await manager.cardSelect({ cardId: 'a2' })
  await raise(CARD_EVENT.NAVIGATE, data)
  expect(manager.getCurrentCard()?.id).toBe(id)
})

test('without the right to edit, changes stay on the page', async () => {
  const { manager, raise, sent } = open({
    isLocalApp: false,
    lesson: { ...sampleLesson(), editAccess: false },
  })
  await raise(CARD_EVENT.DUPLICATE, card('a2'))
  // Five cards and the copy make 6, while nothing has gone out.
  expect([manager.lesson.cards.length, sent]).toEqual([6, []])
})

test("a join that isn't answered fails with a notice, and what is edited meanwhile waits", async () => {
  // The request is left without an answer for good, so only a time limit can end the join.
  vi.stubGlobal('fetch', () => new Promise(() => undefined))
  const { manager, raise, sent } = open({ isLocalApp: false })
  await raise(COMPONENT_EVENT.REMOVE, { component: { id: 'one' } })
  await vi.advanceTimersByTimeAsync(10_000)
  vi.unstubAllGlobals()

  await expect(manager.started).rejects.toBe(root.lesson.error.joinFailed)
  expect(document.body.textContent).toContain(root.lesson.error.joinFailed)
  // The removal shows on the page and waits as one save; it is neither lost nor sent.
  expect([findComponentById(manager.lesson, 'one'), manager.pendingSaves, sent]).toEqual([undefined, 1, []])
})

test("without a connection a card's copy is there at once, to be written on and taken back", async () => {
  vi.stubGlobal('fetch', () => new Promise(() => undefined))
  const { manager, raise } = open({ isLocalApp: false })
  const copy = (await raise(CARD_EVENT.DUPLICATE, card('a1'))) as Card
  // The components of the copy have ids of their own, so the removal below meets the copy and not
  // `a1`.
  const [first] = copy.components
  await raise(COMPONENT_EVENT.REMOVE, { component: first })
  vi.unstubAllGlobals()

  const shown = () => findCardById(manager.lesson, copy.id)?.components.length
  expect(shown()).toBe(copy.components.length - 1)
  await raise(CARD_EVENT.HISTORY_CHANGE)
  expect(shown()).toBe(copy.components.length)
  await raise(CARD_EVENT.HISTORY_CHANGE)
  // The first undo has brought the component back, the second takes the copied card away, and then
  // there is no length to read.
  expect(shown()).toBeUndefined()
})

/** The messages wait for the test to answer them as the school would. */
async function openAtSchool() {
  vi.spyOn(LessonPersistence, 'joinLesson').mockResolvedValue(undefined as never)
  vi.spyOn(ConnectionManager, 'openConnection').mockResolvedValue(undefined as never)
  // Notices stay in the document from one test to the next, and `leftTexts` must find only those
  // of this one.
  document.body.replaceChildren()
  const waiting: CollabEnvelope[] = []
  let hear = (_: object) => {}
  // `sent` and `hear` of this page are of no use: with both classes replaced, nothing is recorded
  // in the one, and the other speaks to nobody. `waiting` and `refuse` take their place.
  const page = open({
    isLocalApp: false,
    DataHandler: class {
      constructor({ onDataDidReceive, onChannelDidConnect }: ReceiverConfig) {
        hear = (body) => onDataDidReceive(undefined, body as never)
        // The connection is reported only after the constructor has returned, so the controller
        // can have its handler by then.
        queueMicrotask(onChannelDidConnect)
      }
    },
    DataTransmitter: class {
      transmit(message: CollabMessage) {
        // The join is answered at once, so that the page counts as connected. All else is held in
        // `waiting` until the test decides on it.
        if (message.type === 'lessonJoin')
          hear({ ...message.getBody(), collabState: CollabStateHelper.create(), revision: -1 })
        else waiting.push(message.getBody())
      }
    },
  })
  await vi.advanceTimersByTimeAsync(1)
  // A refusal is the message itself, sent back with an error on it, so the page can tell which of
  // its edits it concerns.
  const refuse = (body: CollabEnvelope, errorMsg: string) => hear({ ...body, isError: true, errorMsg })
  const leftTexts = () => Array.from(document.querySelectorAll('.ov-left-text'), ({ textContent }) => textContent)
  return { ...page, waiting, refuse, leftTexts }
}

test('what was written in a new box for which there was no room is given back, once and whole', async () => {
  const { raise, waiting, refuse, leftTexts } = await openAtSchool()
  const component = await raise(COMPONENT_EVENT.CREATE, {
    cardId: 'a1',
    component: { type: 'text', blob: { content: '' } },
  })
  for (const value of ['<p>Once</p>', '<p>Once there</p>'])
    await raise(COMPONENT_EVENT.UPDATE, { component, changes: { blob: [{ property: 'content', value }] } } as EditData)
  // The box was refused for lack of room, so the two texts written into it are refused as gone.
  // Three refusals must give the words back once, in their last form.
  for (const body of waiting)
    refuse(body, body.type === 'componentCreate' ? LESSON_REFUSAL.TOO_LARGE : LESSON_REFUSAL.GONE)
  await vi.advanceTimersByTimeAsync(2000)
  expect([waiting.length, leftTexts()]).toEqual([3, ['Once there']])
  expect(document.body.textContent).toContain(root.lesson.error.tooLarge)
})

test("a lesson's notes that can't be saved are given back, as their panel has closed", async () => {
  const { raise, waiting, refuse, leftTexts } = await openAtSchool()
  await raise(LESSON_EVENT.LESSON_PROPERTIES_CHANGED, { changes: { notes: '<p>Bring chalk</p>' } })
  refuse(waiting.at(-1)!, LESSON_REFUSAL.NOT_SAVED)
  await vi.advanceTimersByTimeAsync(1)
  expect(leftTexts()).toEqual(['Bring chalk'])
})

test('the board keeps a lesson that its teacher may no longer edit, and goes on with it by itself', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ errorMsgKeys: [MESSAGE_KEYS.accessDenied] }, { status: 403 }))
  // The board must still be at this address in the end: losing the right to edit doesn't send it
  // away from its lesson.
  location.hash = '#!/presenter/1'
  const { manager, raise, sent, onChange } = open({
    isLocalApp: false,
    isPresenter: true,
  })
  await vi.waitFor(() => expect(manager.lesson.editAccess).toBe(false))
  vi.unstubAllGlobals()
  onChange.mockClear()
  await raise(COMPONENT_EVENT.REMOVE, { component: { id: 'one' } })
  // The edit goes into the lesson on the board, but it neither waits to be saved nor is sent.
  expect([findComponentById(manager.lesson, 'one'), manager.pendingSaves, sent]).toEqual([undefined, 0, []])
  expect([onChange.mock.lastCall?.[0], location.hash]).toEqual([manager.lesson, '#!/presenter/1'])
})

test.each([
  ['a writer', false],
  ['a presenting teacher', true],
])('%s who may edit no more while typing gets all words back, those of the last moment too', async (_, isPresenter) => {
  vi.stubGlobal('fetch', async () => Response.json({ errorMsgKeys: [MESSAGE_KEYS.accessDenied] }, { status: 403 }))
  location.hash = '#!/planner/1'
  document.body.replaceChildren()
  const { manager, raise } = open({ isLocalApp: false, isPresenter })
  const type = (value: string) =>
    raise(COMPONENT_EVENT.UPDATE, { component: { id: 'one' }, changes: { blob: [{ property: 'content', value }] } })
  await type('Once')
  // Two signs of the same loss: a board's lesson gets `editAccess` false, while a writer is sent
  // away to `#!/`.
  await vi.waitFor(() => expect([location.hash, manager.lesson.editAccess]).toContain(isPresenter ? false : '#!/'))
  await type('Once there')
  // Words that a field has not reported yet. They are asked for before the text is given back, so
  // `Once there was` appears and not the shorter text that was reported last.
  const stopTyping = registerPendingChanges(() => void type('Once there was'))
  onTestFinished(stopTyping)
  await vi.waitFor(() => expect(document.querySelector('.ov-left-text')?.textContent).toBe('Once there was'))
  stopTyping()
  // With the notice closed, what is written later has to bring up another one.
  document.querySelector<HTMLElement>('[role=alertdialog] button')!.click()
  await vi.waitFor(() => expect(document.querySelector('.ov-left-text')).toBeNull())
  await type('<p>Too late</p>')
  await raise(LESSON_EVENT.LESSON_PROPERTIES_CHANGED, { changes: { description: 'Ponds & lakes' } })
  const shown = () => Array.from(document.querySelectorAll('.ov-left-text'), ({ textContent }) => textContent)
  // A board goes on showing them until it is left.
  expect(shown()).toEqual(isPresenter ? [] : ['Too late', 'Ponds & lakes'])
  // Leaving is what brings up the texts of a board. Those of the writer are shown already and must
  // not come a second time.
  manager.destroy()
  await vi.waitFor(() => expect(shown().join('')).toBe('Too latePonds & lakes'))
  vi.unstubAllGlobals()
})

test('a board that was loaded anew says again that its lesson was deleted', async () => {
  // `isLastShowing` comes with the lesson itself, so the notice is there as soon as the controller
  // is built, without a message from the school.
  const lesson = { ...sampleLesson(), editAccess: false, isLastShowing: true }
  open({ isLocalApp: false, isPresenter: true, lesson })
  expect(document.body.textContent).toContain(root.lesson.error.deletedLesson.title)
})
