/*
 * Tests the older screens' models by their results: each lesson edit is checked against the lesson
 * as `openLesson` reads it back, and each layer move against the order that its event reports. The
 * rest covers a new lesson, duplicating, adding media, copying and the choice between two forms of
 * ink.
 */
import { expect, test, vi } from 'vitest'
import { LEGACY_CARD_EVENT, LegacyCardModel } from './LegacyCardModel.ts'
import { LegacyLessonModel } from './LegacyLessonModel.ts'
import { openLesson } from './openLesson.ts'
import { box, outline, sampleLesson } from './testing/sampleLesson.ts'

test('a new lesson has a segment with the default background, and a card in it', () => {
  const { cards } = new LegacyLessonModel({}).toJSON()
  // Neither card has an id yet, so the card names its segment by the transient id.
  expect(cards).toMatchObject([
    { ordinal: 0, styles: { backgroundImage: 'url(images/defaultbg.jpg)' } },
    { ordinal: 1, segment: { id: cards?.[0]?.transientId }, autoSend: true },
  ])
})

// Each row gives the event, the edit and the outline expected after it. Segments are in capitals,
// cards in small letters, and a student card stands in brackets behind its card. Two rows make two
// edits but expect one event: the first segment can't be removed, and `a1` already has a student
// card.
test.each<[string, (lesson: LegacyLessonModel, cards: LegacyCardModel[]) => unknown, string]>([
  ['CARD_ADDED', (lesson, [, a1]) => lesson.addCard({ id: 'n' }, a1), 'A a1(s1) n a2 B b1'],
  ['CARD_MOVED', (lesson, [, a1]) => lesson.moveCard(a1!, 3), 'A a2 B a1(s1) b1'],
  ['SEGMENT_MOVED', (lesson, [, , , B]) => lesson.moveSegment(B!, 0), 'B A a1(s1) a2 b1'],
  ['SEGMENT_REMOVED', (lesson, [A, , , B]) => [lesson.removeSegment(A!), lesson.removeSegment(B!)], 'A a1(s1) a2 b1'],
  [
    'TRACK_ADDED',
    (lesson, [, a1, a2]) => [a1, a2].map((card) => lesson.addStudentCard(card!, 1, { id: 'n' })),
    'A a1(s1) a2(n) B b1',
  ],
  ['TRACK_MOVED', (lesson, [, a1]) => lesson.moveStudentCard(a1!, 4), 'A a1 a2 B b1(s1)'],
  ['TRACK_TO_CARD', (lesson, [, a1]) => lesson.convertStudentCard(a1!, 0), 'A a1 a2 B b1 s1'],
  ['CARD_TO_TRACK', (lesson, [, , a2]) => lesson.convertTeacherCard(a2!, 4), 'A a1(s1) B b1(a2)'],
])('%s', (event, change, cards) => {
  const lesson = new LegacyLessonModel(sampleLesson())
  const [onEvent, onChange] = [vi.fn(), vi.fn()]
  lesson.bind(event, onEvent)
  lesson.bind('change', onChange)
  // The edit gets a copy of the list, so that the cards it picks don't shift while the lesson
  // changes.
  change(lesson, [...lesson.cards])

  const opened = openLesson(lesson.toJSON())
  expect(outline(opened)).toBe(cards)
  const placeOf = ({ ordinal, segment }: Pick<LegacyCardModel, 'ordinal' | 'segment'>) => [ordinal, segment?.id]
  // The models must have the same ordinals and segments as the reopened lesson, or the two would
  // disagree until it is next loaded.
  expect(lesson.cards.map(placeOf)).toEqual(
    opened.cards.map(({ ordinal = -1, segment = null }) => placeOf({ ordinal, segment })),
  )
  expect([onEvent.mock.calls.length, onChange.mock.calls.length]).toEqual([1, 1])
})

// The second column is the index after sorting: 50, 30 and 40 become 30, 40 and 50, so layer 2 is
// the one with 50.
test.each([
  ['sendBackwards', 2, 35],
  ['sendBackwards', 1, 25],
  ['sendBackwards', 0, 30],
  ['bringForward', 0, 45],
  ['sendToBack', 2, 29],
] as const)('%s of layer %i gives the ordinal %i', (move, layer, ordinal) => {
  const card = new LegacyCardModel({ components: [50, 30, 40].map((ordinal) => box(`c${ordinal}`, { ordinal })) })
  const onReorder = vi.fn()
  card.bind(LEGACY_CARD_EVENT.COMPONENTS_REORDERED, onReorder)
  const component = card.components[layer]!
  card[move](component)
  expect(onReorder.mock.calls[0]?.[0].order).toContainEqual({ id: component.id, ordinal })
})

test('a card duplicates a group with its members, adds media, and copies itself without ids', () => {
  const group = { id: 'g', type: 'group', ordinal: 20, blob: { components: ['b'], targetId: 't' } }
  const card = new LegacyCardModel({ id: 'c', components: [box('b'), group] })
  // The group has the higher ordinal and so comes second. Its member's copy moves from left 100 to
  // 115.
  const copy = card.duplicateComponent(card.components[1]!)
  expect(card.getGroupComponents(copy).map((member) => member.toJSON())).toMatchObject([{ styles: { left: '115px' } }])
  expect(copy.blob.targetId).toBeUndefined()

  expect(card.addMedia('/a.zip', 'zip')).toBeUndefined()
  card.addMedia('https://a.example', 'web', {}, { id: 'r', external: true })
  expect(card.clone().components?.at(-1)).toMatchObject({
    type: 'webpage',
    styles: { anchor: true },
    resource: { id: 'r' },
  })
  // The ids of the card, the box and the group must all be gone from the copy; the resource keeps
  // its own.
  expect(JSON.stringify(card.clone())).not.toMatch(/"id":"[cbg]"/)
})

test.each([
  ['x'.repeat(500), ['shape', 'scribble'], false],
  ['x', ['shape'], true],
])('an optimised card keeps its ink in the shorter form', (annotationData, types, keepsText) => {
  // `p` is missing from both results, as components marked `fromPPT` are left out here whichever
  // form of ink is kept.
  const components = [box('b'), box('i', { type: 'scribble', ordinal: 20 }), box('p', { fromPPT: true })]
  const card = new LegacyCardModel({ annotationData, components }).optimizeComponents(false, true)
  expect([card.components?.map(({ type }) => type), 'annotationData' in card]).toEqual([types, keepsText])
})
