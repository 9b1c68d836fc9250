// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LocalLessonEditingController } from '#lesson/commands/LocalLessonEditingController.ts'
import { createPollCard } from '#lesson/model/createCards.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { root } from '#strings/root.ts'
import type { PollRecord } from '../../service/PollRecord.ts'
import { POLL_KINDS, type PollKind } from '../../service/pollKinds.ts'
import { buildComponents, keepUnchanged } from './buildComponents.ts'
import { CardEdits } from './CardEdits.ts'
import { findClosestFreeGridSpace, listGridPositions } from './grid.ts'

// This runs at load, before the tests, so that code which reads lang finds its strings there.
Object.assign(lang, root)

/** A lesson with a polling card, whose poll gets answers written as "student:answer". */
function openCard(kind: PollKind, pollCard?: NewCard) {
  // The polling card is second in the lesson, so it is read from cards[1], and a card added after
  // it is found at cards[2].
  const lesson = openLesson({ id: 'lesson', cards: [{ type: 'SEGMENT' }, createPollCard(1, { id: 'card' }, 'poll')] })
  const controller = new LocalLessonEditingController({ lesson })
  const poll: PollRecord = { id: 'poll', activityType: { id: POLL_KINDS[kind].typeId }, responses: [], card: pollCard }
  const onPollStart = vi.fn()
  const cardEdits = new CardEdits()
  // The model and the content are functions because edits go through the controller and answers
  // into poll.responses: a result from before either would be out of date.
  const model = () => controller.getLesson().cards[1]!
  const content = () => buildComponents(model().components, new Map([['poll', poll]]))
  return {
    controller,
    model,
    content,
    onPollStart,
    // Response ids count on from the number already there (r0, r1 and so on), so they stay
    // distinct over several calls. The split leaves spaces alone: "b: cat" gives the answer "
    // cat", which folding has to treat as "cat".
    answer(...said: string[]) {
      for (const [from = '', answer] of said.map((one) => one.split(':'))) {
        const given = kind === 'creative' ? { jsonAnswer: { name: answer } } : { answer }
        poll.responses!.push({ id: `r${poll.responses!.length}`, from, userName: from, ...given })
      }
    },
    // Reading this hands the current model to the same CardEdits again, so a test that edits after
    // an earlier change should read it anew.
    get edits() {
      const { handleComponentEvent: onComponentEvent, handleCardEvent: onCardEvent } = controller
      cardEdits.setCard({ model: model(), onComponentEvent, onCardEvent, onPollStart })
      return cardEdits
    },
    // This compares the text exactly as the bubble shows it, which is the spelling of its first
    // answer, and not the folded one.
    bubble: (text: string) => content().bubbles.find(({ value }) => value?.text === text)!,
    // The names in the template are joined by commas, so two students give "Cat a,b". A drawing
    // has no text and is known by its card's name.
    shown: () => content().bubbles.map(({ value, card, names }) => `${value?.text ?? card?.name} ${names}`),
  }
}

// The order of the expected bubbles matters. With a:cat, b:dog, a:fox, the third answer takes "a"
// out of the first bubble, finds it empty and fills it again, so "fox a" still comes before "dog
// b". With a:cat, b:cat, a:cat the bubble still has "b" when "a" comes back, which gives "cat
// b,a".
test.each<[string, PollKind, string[], string[]]>([
  ['equal answers share a bubble', 'text', ['a:Cat', 'b: cat', 'c:dog'], ['Cat a,b', 'dog c']],
  ['a student alone in a bubble keeps it', 'text', ['a:cat', 'b:dog', 'a:fox'], ['fox a', 'dog b']],
  ['one who leaves a shared bubble gets another', 'text', ['a:cat', 'b:cat', 'a:fox'], ['cat b', 'fox a']],
  ['a bubble that is left empty goes', 'text', ['a:cat', 'b:dog', 'a:dog'], ['dog b,a']],
  ['the same answer again changes no count', 'text', ['a:cat', 'b:cat', 'a:cat'], ['cat b,a']],
  ['a reused bubble no longer takes its former words', 'text', ['a:cat', 'a:fox', 'b:cat'], ['fox a', 'cat b']],
  ['every word of a word seed counts', 'word-seed', ['a:sun', 'a:rain', 'a:sun'], ['sun a,a', 'rain a']],
  ['a drawing takes the place of its student’s earlier one', 'creative', ['a:1', 'b:1', 'a:2'], ['2 a', '1 b']],
])('%s', (_, kind, said, shown) => {
  const card = openCard(kind)
  card.answer(...said)
  expect(card.shown()).toEqual(shown)
})

test.each<[string, NewCard | undefined, string | undefined]>([
  [
    'a drawing made on an empty card has nothing of the teacher’s own card behind it',
    { styles: { width: 800 } },
    undefined,
  ],
  ['while the card that was sent isn’t known, the teacher’s own stands in', undefined, 'url(desktop.png)'],
])('%s', (_, card, backgroundImage) => {
  // These styles are the fallback for a poll whose card is unknown. A known card's styles replace
  // them as a whole and not field by field, so { width: 800 } alone keeps the background out.
  const { components } = createPollCard(1, {}, 'poll', { styles: { backgroundImage: 'url(desktop.png)' } })
  const responses = [{ id: 'r', from: 'a', userName: 'a', jsonAnswer: { name: 'sun' } }]
  const poll: PollRecord = { id: 'poll', activityType: { id: POLL_KINDS.creative.typeId }, responses, card }
  const [drawing] = buildComponents(components!, new Map([['poll', poll]])).bubbles
  expect(drawing!.card!.styles!.backgroundImage).toBe(backgroundImage)
})

test('one more answer leaves the other bubbles as they are, also after one was moved', async () => {
  const card = openCard('word-seed')
  card.answer('a:sun', 'a:rain', 'a:snow')
  const [sun, ...others] = card.content().bubbles
  const { edits } = card
  // The second update starts before the first has finished, and neither may undo the other: left
  // and top must both arrive.
  await Promise.all([
    edits.onBubbleUpdate(sun!, { styles: { left: 900 } }),
    edits.onBubbleUpdate(sun!, { styles: { top: 7 } }),
  ])
  card.answer('b:Sun', 'b:fog')
  // The new answers join "sun" and open "fog", so "rain" and "snow" must come back as the very
  // same records.
  const bubbles = keepUnchanged(others, card.content().bubbles)
  expect(bubbles[0]).toMatchObject({ id: sun!.id, x: 900, y: 7, names: ['a', 'b'] })
  expect(bubbles.filter((bubble) => others.includes(bubble))).toHaveLength(2)
  // The poll and one stored bubble: the second update has to change the component that the first
  // one made.
  expect(card.model().components).toHaveLength(2)
})

test('a deleted bubble keeps all its answers, until its student says something else', async () => {
  const card = openCard('text')
  card.answer('a:rude', 'b:Rude')
  await card.edits.onBubbleDelete(card.bubble('rude'))
  expect(card.shown()).toEqual([])
  card.answer('c:rude', 'a:kind')
  expect(card.shown()).toEqual(['rude c', 'kind a'])
  card.answer('b:sorry')
  // Deleting stored r0 and r1 with the bubble. When "a" left, "b" was still in it, so "kind" got a
  // bubble of its own. Now "b" leaves it empty, and it is reused and shown again. It was opened
  // first, so "sorry b" leads the list.
  expect(card.shown()).toEqual(['sorry b', 'rude c', 'kind a'])
})

test('a connection stores both of its ends, and goes for good', async () => {
  const card = openCard('text')
  card.answer('a:cat', 'b:dog')
  const [cat, dog] = [card.bubble('cat'), card.bubble('dog')]
  await card.edits.onConnectionAdd(cat, dog)
  const { POLL, POLL_BUBBLE, POLL_BUBBLE_CONNECTOR } = COMPONENT_TYPE
  // Answer bubbles are computed and have no component of their own at first, so both ends are
  // stored before the connector that names them.
  expect(card.model().components.map(({ type }) => type)).toEqual([
    POLL,
    POLL_BUBBLE,
    POLL_BUBBLE,
    POLL_BUBBLE_CONNECTOR,
  ])
  const [connection] = card.content().connections
  expect(connection).toMatchObject({ start: cat.id, end: dog.id })
  await card.edits.onConnectionDelete(connection!.id)
  // The poll and the two stored bubbles stay when their connection goes.
  expect(card.model().components).toHaveLength(3)
})

test('a poll from a bubble has its words as text, and a card for the lesson has ids of its own', async () => {
  const card = openCard('text', { id: 'asked', components: [{ id: 'question', type: 'text' }] })
  card.answer('a:x<y')
  await card.edits.onPollStart(card.bubble('x<y'), { pollType: 'text' })
  const words = card.onPollStart.mock.lastCall?.[1]
  // Three characters are well under the limit of 80, so the large size applies.
  expect(words.components[0].blob.content).toMatch(/72px;">x&#60;y</)
  // The shell's whiteboard adds the poll as any other, and doesn't know about what it is.
  const another = { type: COMPONENT_TYPE.POLL, blob: { bubbleMetadata: { pollId: 'new', pollCardVisible: true } } }
  // The card has no id and holds a single text, so it is taken for a bubble's words: no card
  // bubble is drawn, and the anchor carries the words in asked.
  const shown = buildComponents([another], new Map([['new', { id: 'new', card: words }]]))
  expect(shown).toMatchObject({ bubbles: [], anchors: [{ asked: words }] })

  // The poll's card comes before its answers in the list. Its place is the anchor at 0, 0 plus
  // POLL_CARD_PLACE.
  const [asked] = card.content().bubbles
  expect(asked).toMatchObject({ type: 'POLL_CARD', x: 0, y: -270 })
  await card.edits.onAddToLesson(asked!)
  const added = card.controller.getLesson().cards[2]!
  expect(added).toMatchObject({ type: 'TEACHER', components: [{ type: 'text' }] })
  expect([added.id, added.components[0]!.id].join()).not.toMatch(/asked|question/)
})

describe('the grid', () => {
  // A box without extent, which takes up just the cell that it lies in.
  const dot = (x: number, y: number) => ({ left: x, right: x, top: y, bottom: y })
  test.each([
    ['an empty canvas has a block in its middle', [], { x: 0, y: 0 }],
    ['a bubble keeps its cells', [dot(0, 0)], { x: 0, y: -562.5 }],
    ['of two blocks as near, the upper one wins', [dot(0, -1), dot(0, 0)], { x: 0, y: -656.25 }],
    [
      'a canvas without room for a class has some for fewer answers',
      [-1800, -900, 0, 900, 1800].map((y) => ({ left: -2500, right: 2499, top: y, bottom: y })),
      { x: 0, y: -375 },
    ],
    [
      'a full canvas gives its corner',
      [{ left: -2500, right: 2499, top: -1875, bottom: 1874 }],
      { x: -2500, y: -1875 },
    ],
  ])('%s', (_, drawn, place) => {
    // The canvas has 40 by 40 cells, and a class needs 16 by 12. A dot at 0, 0 takes row 20, so
    // the nearest block covers rows 8 to 19, with its middle at 14 * 93.75 - 1875 = -562.5. In the
    // case with five bars the gaps are 8 or 9 rows high, so the block of 8 rows is tried, and rows
    // 12 to 19 give -375.
    expect(findClosestFreeGridSpace({ x: 0, y: 0 }, drawn)).toEqual(place)
  })

  test.each([0, 1500])('slots around an anchor at %i keep off each other and the edge', (x) => {
    const slots = listGridPositions(POLL_KINDS['word-seed'].typeId, { x, y: 0 })
    const places = Array.from({ length: 150 }, () => slots.next().value)
    const nearby = (to: { x: number; y: number }, width: number, height: number) =>
      places.filter((place) => Math.abs(place.x - to.x) < width && Math.abs(place.y - to.y) < height)
    // A place counts itself as nearby, so more than one means an overlap; neighbours exactly 240
    // or 104 apart are allowed. A centre beyond 2380 would put half of a 240 wide bubble over the
    // edge at 2500.
    expect(places.filter((place) => nearby(place, 240, 104).length > 1 || place.x > 2380)).toEqual([])
  })
})
