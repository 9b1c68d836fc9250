/*
 * Exercises the lesson model from stored record to page and back: reading wire data, finding and
 * applying differences, cloning, and leaving out what must not be sent. Cases mostly open their
 * records with openCard or openComponent first, since the functions that take messages, clone or
 * compare expect ids and defaults to be filled in. Several then send the same value through
 * applyLessonMessage, so that a change is held to the rules that opening follows. The large inputs
 * fail by running out of time or stack when work is repeated for each item or level.
 */
import { expect, test, vi } from 'vitest'
import { componentTransientId, findConnectedComponents } from '../stage/geometry/connectedLines.ts'
import { applyChanges, UnsafePath } from './applyChanges.ts'
import { CardSchema } from './CardSchema.ts'
import { ComponentSchema } from './ComponentSchema.ts'
import { getCardKind, isEmptyStudentCard } from './cardKinds.ts'
import { getAspectRatioSize, nearestCardRatio } from './cardSizes.ts'
import { cloneCard } from './cloneCard.ts'
import { computeModelBlobUpdates, computeModelStyleUpdates } from './computeModelUpdates.ts'
import { diffProperties } from './diffProperties.ts'
import { findCardOfComponent, findComponentById } from './findCardById.ts'
import type { NewCard } from './Lesson.ts'
import { LessonSchema } from './LessonSchema.ts'
import { platformUrl } from './MediaUrl.ts'
import { applyLessonMessage } from './messages/applyLessonMessage.ts'
import { openCard, openComponent, storeCard, withoutPageKeys } from './storedForm.ts'
import { box, frozen } from './testing/sampleLesson.ts'

test('the schemas read wire names, defaults and JSON texts, and send nothing empty', () => {
  expect(LessonSchema({ subject: { title: 'Maths' } }).subject.name).toBe('Maths')
  expect(CardSchema({ tracks: [{ teacherCard: { id: 't' } }] }).tracks[0]?.teacherCard).toEqual({ id: 't' })
  // Here "12px" becomes 12 and the two absent opacities become 1. toMatchObject looks only at the
  // fields listed, so this says nothing about the blob.
  expect(
    ComponentSchema.optimize({
      styles: { fillOpacity: 0.5, left: '12px' },
      blob: { bubbleMetadata: '{"pollId":"p"}' },
    }),
  ).toMatchObject({
    styles: { left: 12, fillOpacity: 0.5, strokeOpacity: 1, baseOpacity: 1 },
  })
  expect(ComponentSchema({ blob: { bubbleMetadata: '{"pollId":"p"}' } }).blob.bubbleMetadata).toEqual({ pollId: 'p' })
})

// The rows set fields against each other: a null segment outweighs isTeacherCard, the type POLL
// does too, and a teacherCard outweighs the type TEACHER.
test.each<[NewCard, string]>([
  [{ isTeacherCard: true, segment: null }, 'SEGMENT'],
  [{ segment: { id: 's' } }, 'TEACHER'],
  [{ type: 'POLL', isTeacherCard: true }, 'POLL'],
  [{ type: 'TEACHER', teacherCard: { id: 't' } }, 'STUDENT'],
])('%j is a %s card', (card, kind) => {
  expect(getCardKind(card)).toBe(kind)
  // No row has components, so the answer here depends on the kind alone.
  expect(isEmptyStudentCard(card)).toBe(kind === 'STUDENT')
})

// A path goes down to the smallest part that differs, as with points.1.x, while an entry found on
// one side only is named whole. A key that itself contains a point can't be part of a dotted path,
// so the record around it is replaced: map, not map.a.b.
test.each([
  [{ left: 10 }, { left: 25 }, ['left']],
  [{}, { actions: { play: [] } }, ['actions']],
  [{ cache: { width: 1 } }, {}, ['cache']],
  [{ points: [{ x: 1 }, { x: 2 }] }, { points: [{ x: 1 }, { x: 3 }, { x: 4 }] }, ['points.1.x', 'points.2']],
  [{ points: [1, 2, 3] }, { points: [1] }, ['points.1', 'points.2']],
  [{ map: { 'a.b': 1 } }, { map: { 'a.b': 2 } }, ['map']],
])('the changes from %j to %j lead there and back, also over the wire', (before, after, properties) => {
  // JSON drops undefined, so an added field arrives without old and a removed one without value.
  const changes = JSON.parse(JSON.stringify(diffProperties(before, after))) as ReturnType<typeof diffProperties>
  expect(changes.map(({ property }) => property)).toEqual(properties)
  // toStrictEqual tells a missing key from one that holds undefined, so a change without a value
  // has to delete the key.
  expect(applyChanges<object>(frozen(before), changes)).toStrictEqual(after)
  // The order stays as it was: for the shortened list, index 1 is put back before index 2, and
  // neither lies beyond the end when its turn comes.
  const inverse = changes.map(({ property, old }) => ({ property, value: old }))
  expect(applyChanges<object>(frozen(after), inverse)).toStrictEqual(before)
})

test('records that nest keys with points are written out once, not at each level', () => {
  const toJSON = vi.fn(() => 'text')
  // Each of the 90 levels has a key with a point, which calls for comparing that level as a whole.
  // The innermost toJSON counts how often the nest is written out.
  const nest = () => Array.from({ length: 90 }).reduce<object>((record) => ({ 'a.b': 1, record }), { toJSON })
  expect(diffProperties({ record: nest() }, { record: nest() })).toEqual([])
  // Once for each of the two records.
  expect(toJSON).toHaveBeenCalledTimes(2)
})

test('a path leads neither out of the record nor beyond the end of a list', () => {
  expect(() => applyChanges({}, [{ property: 'a.__proto__.x', value: 1 }])).toThrow(UnsafePath)
  const record = { points: [1] }
  // With one entry in the list, index 4000000000 would leave a huge gap, and length would resize
  // it to 9. Both changes are passed over without an error, and toBe demands the very same record,
  // not a copy.
  expect(
    applyChanges(
      record,
      ['points.4000000000', 'points.length'].map((property) => ({ property, value: 9 })),
    ),
  ).toBe(record)
})

test('changes that name one long list thousands of times copy it once', { timeout: 12_000 }, () => {
  // Copying 400,000 entries for each of 600 changes in three records would mean 720 million
  // writes.
  const long = { list: Array.from({ length: 400_000 }, () => 0) }
  const component = openComponent({ id: 'one', type: 'text', styles: { long } as never, blob: { long } })
  const card = openCard({ id: 'c', styles: { long } as never, components: [component] })
  // The values rise from 0 to 599, so the result also shows that the last change wins.
  const values = Array.from({ length: 600 }, (_, place) => ({ 'long.list.0': place }))
  const data = {
    cardChanges: values.map((styles) => ({ id: 'c', styles })),
    componentStyleChanges: values.map((styles) => ({ id: 'one', styles })),
    componentBlobChanges: values.map((blob) => ({ id: 'one', blob })),
  }
  const { cards } = applyLessonMessage({ id: 'lesson', cards: [card] }, { type: 'lessonThemeUpdate', data })
  const [changed] = cards[0]!.components
  for (const record of [cards[0]!.styles, changed!.styles, changed!.blob])
    expect(record).toHaveProperty('long.list.0', 599)
  // The list was handed to all three records, so a write in place would show here.
  expect(long.list[0]).toBe(0)
})

test('change lists have an entry for each twin that differs', () => {
  const [one, two] = [openComponent(box('one')), openComponent(box('two'))]
  // The blob is still the same object, which is why no blob update is expected below.
  const moved = { ...one, styles: { ...one.styles, left: 25 } }
  // The new component has no twin in the earlier list, so it gets no entry.
  const after = [moved, two, openComponent(box('new'))]
  const styles = [[{ property: 'left', value: 25, old: 100 }]]
  expect(computeModelStyleUpdates([one, two], after)).toEqual([
    { component: moved, componentId: 'one', changes: { styles } },
  ])
  expect(computeModelBlobUpdates([one, two], after)).toEqual([])
})

test("a scribble's older form is renamed, a highlight's isn't, and an unknown type stays", () => {
  const blob = frozen({ groups: [{ fill: 'red', objects: [{ radius: 1 }] }] })
  // The type's id is turned into its name before the ink is looked at; otherwise the renaming of
  // groups and objects, which is for scribbles only, would be skipped.
  expect(openComponent({ type: 'a640e53faf7443b5aacef7a8bb7453bd', blob }).blob).toEqual({
    __groups: [{ fill: 'red', points: [{ radius: 1 }] }],
  })
  // The same object comes back: nothing is copied when no field needs changing.
  expect(openComponent({ type: 'highlight', blob }).blob).toBe(blob)
  expect(openComponent({ type: 'hologram' }).type).toBe('hologram')
})

// The ink rows go one level deeper each time, from the field itself to a single point. One null
// point is enough to drop the whole field.
test.each([
  ['__groups', 5],
  ['__groups', [null]],
  ['__groups', [{ fill: 'red', points: 5 }]],
  ['__groups', [{ fill: 'red', points: [null] }]],
  ['__groups', [{ fill: 'red', points: [{ points: [{ x: 1, y: 1 }, null] }] }]],
  ['components', { length: 1 }],
  ['onPage', { document: { toString: null } }],
  ['erasedPages', [null]],
])('a component comes without %s when that is %j, whether it is new or changed', (field, value) => {
  // The sound createId beside the malformed field has to survive.
  const ink = openComponent(box('ink', { type: 'scribble', blob: { createId: 'i', [field]: value } }))
  expect(ink.blob).toEqual({ createId: 'i' })
  const lesson = { id: 'lesson', cards: [openCard({ id: 'c', components: [ink] })] }
  const data = { lessonId: 'lesson', id: 'ink', blob: [{ property: field, value }] }
  const { cards } = applyLessonMessage(lesson, { type: 'componentUpdate', data })
  expect(cards[0]?.components[0]?.blob).toEqual({ createId: 'i' })
})

test.each(['backgroundColor', 'backgroundImage', 'backgroundSize'])(
  'a card comes without a %s that is no text, whether it is new or changed',
  (field) => {
    const card = openCard({ id: 'c', styles: { width: 800, [field]: 5 } as never })
    expect(card.styles).toEqual({ width: 800, targetId: 'card-c' })
    // An object whose toString is null throws when it is turned into text, so it must be dropped
    // before anything tries.
    const data = { lessonId: 'lesson', id: 'c', styles: { [field]: { toString: null } } }
    const { cards } = applyLessonMessage({ id: 'lesson', cards: [card] }, { type: 'cardStylesUpdate', data })
    expect(cards[0]?.styles).toEqual(card.styles)
  },
)

test('a component whose text nests too deep can still be sent with its lesson', () => {
  // As nested lists this would be 20,000 levels deep, and both withoutPageKeys and JSON.stringify
  // go down level by level.
  const properties = '['.repeat(20_000) + ']'.repeat(20_000)
  const card = openCard({ id: 'c', components: [{ id: 'a', type: 'text', blob: { properties: properties as never } }] })
  expect(JSON.stringify(storeCard(card))).toContain(properties)
})

test("temporary ids and the page's own keys aren't sent", () => {
  // Only a key named exactly id is checked for tmp_, so cardId keeps its value. A single leading
  // underscore marks a page key, while the double one in __groups doesn't.
  const lesson = { id: 'tmp_1', _localPath: 'x', __groups: [{ _a: 1 }], theme: { id: 'tmp_2' }, cardId: 'tmp_3' }
  expect(withoutPageKeys(lesson)).toEqual({ __groups: [{}], theme: {}, cardId: 'tmp_3' })
})

test('a clone shares no id with its card, and its group holds its own members', () => {
  const group = { id: 'g', type: 'group', blob: { components: ['one'] } }
  const card = openCard({
    id: 'c',
    assessmentSection: { id: 'q' },
    components: [box('one'), group],
    tracks: [{ id: 's' }],
  })
  const clone = cloneCard(frozen(card))
  // The quotes in the pattern match whole ids only, among them the target ids made from the card's
  // ids.
  expect(JSON.stringify(clone)).not.toMatch(/"(c|s|g|q|one|card-c|card-s)"/)
  expect(clone.components[1]?.blob.components).toEqual([clone.components[0]?.id])
  expect(clone.tracks?.[0]?.teacherCard).toEqual({ id: clone.id })
})

test.each([
  ['drawn', { blob: {} }],
  ['grouped', { blob: { transientId: 'its-name' } }],
  ['pasted', { blob: { transientId: 'shape' } }],
])("a line stays joined to a %s shape on their card's clone", (_, { blob }) => {
  const shape = openComponent(box('shape', { blob }))
  // The joint is named after the original shape, so it holds on the clone only if both copies
  // still agree on that name.
  const line = openComponent(box('line', { blob: { url: 'line', joinHead: componentTransientId(shape) } }))
  const [clonedShape, clonedLine] = cloneCard(openCard({ components: [shape, line] })).components
  expect(findConnectedComponents(clonedShape!, [clonedLine!])).toEqual([clonedLine])
})

test('ink on a page of a document is on the same page on their card’s clone', () => {
  const sheet = openComponent(box('sheet'))
  const ink = openComponent(box('ink', { blob: { onPage: { document: 'sheet', page: 3 } } }))
  const [clonedSheet, clonedInk] = cloneCard(openCard({ components: [sheet, ink] })).components
  expect(clonedInk?.blob.onPage).toEqual({ document: clonedSheet?.id, page: 3 })
})

test.each([
  [1024, 768, '4:3'],
  [1440, 900, '16:9'],
  [2560, 1080, '21:9'],
])('a page of %i by %i gets cards of %s', (width, height, ratio) => {
  // 1440 by 900 is 1.6, which is nearer to 16:9 (1.78) than to 4:3 (1.33).
  expect(nearestCardRatio({ width, height })).toBe(ratio)
  expect(getAspectRatioSize(ratio, { styles: { width, height } }).height).toBe(ratio === '4:3' ? height : 720)
})

test.each([
  ['file:///a.png', 'file:///a.png'],
  ['url(data:image/png;base64,AA)', 'data:image/png;base64,AA'],
  ['fundara/a', '/fundara/a'],
  ['/fundara/a', '/fundara/a'],
])('%s is loaded from %s', (value, address) => expect(platformUrl(value)).toBe(address))

test('a change of thousands of components finds each in a long lesson at once', { timeout: 12_000 }, () => {
  const idsOf = (card: number) => Array.from({ length: 4000 }, (_, place) => `${card}-${place}`)
  const cards = Array.from({ length: 10 }, (_, card) =>
    openCard({ id: `card${card}`, components: idsOf(card).map((id) => ({ id, type: 'text' })) }),
  )
  const lesson = { id: 'lesson', cards }
  const gone = Array.from({ length: 30_000 }, (_, place) => `gone-${place}`)
  // Searching 40,000 components for each of the 30,000 missing ids would take 1.2 billion steps.
  // Misses therefore have to be as quick as hits.
  const holders = new Set([...idsOf(9), ...gone].map((id) => findCardOfComponent(lesson, id)?.id))
  expect([...holders]).toEqual(['card9', undefined])
  const found = new Set(Array.from({ length: 400_000 }, () => findComponentById(lesson, '9-3999')))
  expect([...found]).toEqual([cards[9]?.components.at(-1)])

  const data = { cardId: 'card3', component: { id: 'new', type: 'text' } }
  const next = applyLessonMessage(lesson, { type: 'componentCreate', data })
  // Both lessons are asked after the change: what was remembered for the old one must not answer
  // for the new one, nor the other way round.
  expect([lesson, next].map((one) => findCardOfComponent(one, 'new')?.id)).toEqual([undefined, 'card3'])
})
