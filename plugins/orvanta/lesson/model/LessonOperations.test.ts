/*
 * Checks that operations and messages keep a lesson's cards in order, report what they have
 * changed and fit a card's content to a new size. The lesson cases start from a sample whose cards
 * stand as A a1 a2 B b1, where A and B are segments and s1 is the student card of a1. Frozen input
 * makes sure that an edit works on copies. The large inputs guard against work that grows too fast
 * with the number of components or strokes.
 */
import { expect, test } from 'vitest'
import { findCardById, findComponentById } from './findCardById.ts'
import { LessonOperations } from './LessonOperations.ts'
import { applyLessonMessage } from './messages/applyLessonMessage.ts'
import type { LessonMessage } from './messages/LessonMessage.ts'
import { resizeCard } from './operations/resizeCard.ts'
import { openCard } from './storedForm.ts'
import { box, frozen, outline, sampleLesson } from './testing/sampleLesson.ts'

test('cards are renumbered and given to the segment before them', async () => {
  // The spread makes the lesson's own fields writable, as these operations change the lesson
  // record; the cards inside are still those of the frozen one.
  const lesson = { ...frozen(sampleLesson()) }
  await LessonOperations.addCardToLesson(LessonOperations.createPollCard(2, { id: 'p' }, 'poll'), lesson)
  expect(lesson.cards[2]).toMatchObject({ id: 'p', segment: { id: 'A' }, components: [{ type: 'poll' }] })
  // With p added the order is A a1 p a2 B b1. Without B, b1 moves from 5 to 4 and falls to A; the
  // other cards keep their values and aren't listed.
  expect(LessonOperations.updateCardOrdinal(lesson.cards.filter(({ id }) => id !== 'B'))).toEqual([
    { id: 'b1', ordinal: 4, segmentId: 'A' },
  ])
  // The first segment can't be removed, and neither can a card that isn't there.
  expect([LessonOperations.removeCard(lesson, 'A'), LessonOperations.removeCard(lesson, 'none')]).toEqual([
    false,
    false,
  ])
})

test.each<[string, LessonMessage]>([
  ['a card that exists', { type: 'cardCreate', data: { card: { id: 's1', type: 'TEACHER' } } }],
  ['a component that exists', { type: 'componentCreate', data: { cardId: 'a2', component: box('one') } }],
  ['a second student card', { type: 'swapTeacherToStudent', data: { cardId: 'a2', to: 'a1' } }],
  ['a student card with one of its own', { type: 'swapTeacherToStudent', data: { cardId: 'a1', to: 'a2' } }],
  [
    'a card before the first segment',
    {
      type: 'lessonCardsSort',
      data: {
        order: [
          { id: 'a1', ordinal: 0 },
          { id: 'A', ordinal: 1 },
        ],
      },
    },
  ],
  [
    "a card's place among its properties",
    { type: 'cardUpdate', data: { id: 'a1', properties: { ordinal: 4, 'tracks.0': null } } },
  ],
  ['access among the properties', { type: 'lessonMetaUpdate', data: { properties: { editAccess: true } } }],
])('%s changes nothing', (_, message) => {
  const lesson = frozen(sampleLesson())
  // The very same object has to come back, not just an equal one, so a caller can tell by identity
  // that nothing happened.
  expect(applyLessonMessage(lesson, message)).toBe(lesson)
})

// One after the other, each would copy the whole card.
test('thousands of components are added, changed and removed at once', { timeout: 3000 }, () => {
  const ids = Array.from({ length: 10_000 }, (_, index) => `many${index}`)
  const entries = ids.map((id) => ({ id, styles: { left: 5 }, blob: { url: 'oval' } }))
  const add: LessonMessage = {
    type: 'componentBatchCreate',
    data: { cardId: 'a2', components: ids.map((id) => box(id)) },
  }
  // The batch is added twice on purpose: the second time all the ids exist, so the count has to
  // stay at 10,000.
  const messages: LessonMessage[] = [
    add,
    add,
    { type: 'componentBatchStylesUpdate', data: { componentStyles: entries } },
    { type: 'componentBatchUpdate', data: { components: entries } },
  ]
  const changed = messages.reduce(applyLessonMessage, sampleLesson())
  const card = findCardById(changed, 'a2')!
  expect(card.components).toHaveLength(10_000)
  expect(card.components.at(-1)).toMatchObject({
    id: 'many9999',
    styles: { left: 5, top: 100 },
    blob: { url: 'oval' },
  })
  const remove: LessonMessage = { type: 'componentBatchRemove', data: { components: ids } }
  expect(applyLessonMessage(changed, remove).cards).toEqual(sampleLesson().cards)
})

// The sort was made without knowing of y, so its ordinals are off by one when it arrives. The
// steps give A y a1 a2 B b1, then A y a1 B a2 b1, and x lands behind a1 although its own ordinal
// says 2.
test('a move and an insertion made at the same time both end where they were meant', () => {
  const messages: LessonMessage[] = [
    { type: 'cardCreate', data: { card: { id: 'y', type: 'TEACHER', ordinal: 1 }, afterId: 'A' } },
    {
      type: 'lessonCardsSort',
      data: {
        order: [
          { id: 'B', ordinal: 2 },
          { id: 'a2', ordinal: 3 },
        ],
      },
    },
    { type: 'cardCreate', data: { card: { id: 'x', type: 'TEACHER', ordinal: 2 }, afterId: 'a1' } },
  ]
  expect(outline(messages.reduce(applyLessonMessage, sampleLesson()))).toBe('A y a1(s1) x B a2 b1')
})

test('a ratio reaches student cards and ink, and tells what it has changed', () => {
  const lesson = { ...frozen(sampleLesson()) }
  const { cardChanges, componentBlobChanges } = LessonOperations.applyAspectRatio(lesson, '16:9')
  // s1 is listed right after a1, though it stands in that card's tracks and not in the lesson's
  // cards.
  expect(cardChanges.map(({ id }) => id)).toEqual(['A', 'a1', 's1', 'a2', 'B', 'b1'])
  expect(findComponentById(lesson, 'three')?.styles.width).toBeCloseTo(277.128)
  expect(componentBlobChanges).toMatchObject([{ lessonId: 'lesson', id: 'ink' }])
})

test('from ratio to ratio, shapes, pictures and ink keep their proportions and stay on the card', () => {
  const card = openCard({
    styles: { width: 1280, height: 720 },
    components: [
      box('photo', { type: 'image', styles: { left: 64, top: 0, width: 1152, height: 720 } }),
      box('circle', {
        styles: { left: 1180, top: 310, width: 100, height: 100 },
        blob: { content: '<b style="font-size: 24px">In it</b>' },
      }),
      box('ink', {
        type: 'scribble',
        styles: {},
        blob: { __groups: [{ points: [{ points: [{ x: 1280, y: 360 }] }] }] },
      }),
    ],
  })
  // Widths shrink by 800 / 1280 = 0.625, and so do the heights of shapes, which keeps the circle
  // round. Centres follow the card: the circle's goes from 1230, 360 to 768.75, 300, so its left
  // is 768.75 - 31.25 = 737.5 and its right edge is exactly 800.
  const narrow = resizeCard(card, { width: 800, height: 600 })
  expect(narrow.components).toMatchObject([
    { styles: { left: 40, top: 75, width: 720, height: 450 } },
    {
      styles: { left: 737.5, top: 268.75, width: 62.5, height: 62.5 },
      blob: { content: '<b style="font-size: 15px">In it</b>' },
    },
    { blob: { __groups: [{ points: [{ points: [{ x: 800, y: 300 }] }] }] } },
  ])
  // Nothing may be lost on the way, so the way back has to give the first card again.
  expect(resizeCard(narrow, { width: 1280, height: 720 })).toEqual(card)
})

test('a card that a class has written on for ten minutes gets another size, too', () => {
  // `fill` repeats one object, which keeps 70,000 strokes cheap to build. A list of that length
  // can exceed what a single call takes as spread arguments.
  const points = Array(70_000).fill({ points: Array(3).fill({ x: 1280, y: 360 }) })
  const ink = box('ink', { type: 'scribble', styles: {}, blob: { __groups: [{ points }] } })
  const card = openCard({ styles: { width: 1280, height: 720 }, components: [ink] })
  const [resized] = resizeCard(card, { width: 800, height: 600 }).components
  expect(resized!.blob.__groups![0]!.points!.at(-1)!.points![0]).toEqual({ x: 800, y: 300 })
})

// The results are those of a card of 800 by 600, so x grows by 1.6 and y by 1.2. The title turned
// by 90 degrees has its width along the card's height: 200 * 1.2 = 240, and 100 * 1.6 = 160.
// Percentages stay as they are. A font of 21 gives 33.6 and is cut to 33, while the same words
// outside a tag are plain text and stay.
test.each([
  [
    { elementType: 'title', styles: { left: 100, top: 100, width: 200, height: 100, transform: 'rotate(90deg)' } },
    { styles: { left: 200, top: 100, width: 240, height: 160 } },
  ],
  [{ styles: { left: '10px', width: '100%', height: 50 } }, { styles: { left: 16, width: '100%', height: 50 } }],
  [
    { type: 'revealer', styles: {}, blob: { spotlightX: 400, spotlightY: 300 } },
    { blob: { spotlightX: 640, spotlightY: 360 } },
  ],
  [
    { type: 'text', elementType: 'title', blob: { content: '<b style="font-size: 21px">font-size: 9px;</b>' } },
    { blob: { content: '<b style="font-size: 33px">font-size: 9px;</b>' } },
  ],
])('on a card without a size that becomes 1280 by 720, %j becomes %j', (given, scaled) => {
  const card = frozen(openCard({ components: [box('b', given)] }))
  expect(resizeCard(card, { width: 1280, height: 720 }).components[0]).toMatchObject(scaled)
})
