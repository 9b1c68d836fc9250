import { expect, test } from 'vitest'
import type { QuestionResponse } from '../../../session/sessionRecords.ts'
import { POLL_KINDS, type PollKind } from '../../service/pollKinds.ts'
import { buildAnswerBubbles } from './answerBubbles.ts'
import type { Anchor, BubbleRecord } from './BubbleRecord.ts'
import { boxOf, isInSight, spreadBubbles } from './spreadBubbles.ts'

const answer = (index: number, more: Partial<BubbleRecord> = {}): BubbleRecord => ({
  ...{ id: `${index}`, type: 'TEXT_RESPONSE', color: '', pollId: 'poll' },
  ...{ x: (index % 6) * 240, y: Math.floor(index / 6) * 104 },
  ...more,
})
const sizesOf = (bubbles: BubbleRecord[], height: (index: number) => number) =>
  new Map(bubbles.map(({ id }, index) => [id, { width: 220, height: height(index) }]))
const drawn = (bubbles: BubbleRecord[], sizes: ReturnType<typeof sizesOf>, homes: BubbleRecord[]) =>
  new Map(bubbles.map(({ id, x, y }, index) => [id, { x, y, home: homes[index]!, ...sizes.get(id)! }]))

test('thirty answers with names cover neither each other nor one that the teacher has put somewhere', () => {
  const bubbles = Array.from({ length: 30 }, (_, index) => answer(index, index === 8 ? { componentId: 'own' } : {}))
  const sizes = sizesOf(bubbles, (index) => (index === 7 ? 300 : 130))
  const spread = spreadBubbles(bubbles, sizes, new Map())
  const boxes = spread.map((bubble) => boxOf(bubble, sizes.get(bubble.id)))
  const covered = boxes.flatMap((one, index) =>
    boxes
      .slice(index + 1)
      .filter((two) => one.left < two.right && two.left < one.right && one.top < two.bottom && two.top < one.bottom),
  )
  expect(covered).toEqual([])
  expect(spread[8]).toBe(bubbles[8])
})

test('while the teacher sorts some answers, the others keep their places', () => {
  const bubbles = Array.from({ length: 12 }, (_, index) => answer(index))
  const sizes = sizesOf(bubbles, () => 130)
  const before = spreadBubbles(bubbles, sizes, new Map())
  const [first, ...others] = before
  const moved = { ...first!, x: others[3]!.x + 20, componentId: 'own' }
  const after = spreadBubbles([moved, ...bubbles.slice(1)], sizes, drawn(before, sizes, bubbles))
  expect(after.slice(1).map(({ x, y }) => [x, y])).toEqual(others.map(({ x, y }) => [x, y]))
})

test('answers that were drawn before their question leave its place', () => {
  const early = Array.from({ length: 3 }, (_, index) => answer(0, { id: `${index}`, x: index * 300 }))
  const sizes = sizesOf(early, () => 90)
  const question = answer(0, { id: 'card', type: 'POLL_CARD' })
  const bubbles = [question, ...early.map((bubble) => ({ ...bubble, x: bubble.x + 300 }))]
  const spread = spreadBubbles(bubbles, sizes, drawn(early, sizes, early))
  expect(spread.map(({ x }) => Math.round(x / 100))).toEqual([0, 3, 6, 9])
})

const anchor = { id: 'anchor', type: 'SEED', color: '', x: 0, y: 0, pollId: 'poll', hasPollCard: false } as Anchor
const saidBy = (who: string, people: number, count: number) =>
  Array.from({ length: count }, (_, index) => ({ from: `${who} ${index % people}`, answer: `${who} said ${index}` }))
/** The words of a poll as bubbles. */
const build = (said: QuestionResponse[], kind: PollKind = 'word-seed') => {
  const responses = said.map((one, index) => ({ ...one, id: `${index}`, userName: one.from }))
  const poll = { id: 'poll', activityType: { id: POLL_KINDS[kind].typeId }, responses }
  return buildAnswerBubbles(poll, anchor, [], {})
}

test.each([0, 60])('in a class, the words of eager children stay beside %i of others when late ones come', (count) => {
  const early = [...saidBy('eager child', 10, 80), ...saidBy('child', 20, count)]
  // Of those on the class's list none is a guest.
  const answers = [...early, ...saidBy('late child', 3, 9)].map((one) => ({ ...one, guestsBefore: 0 }))
  const [first, all] = [build(answers.slice(0, early.length)), build(answers)]
  const sizes = sizesOf(all, () => 90)
  const before = spreadBubbles(first, sizes, new Map(), [anchor])
  const after = spreadBubbles(all, sizes, drawn(before, sizes, first), [anchor])
  expect(after.slice(0, before.length).map(({ x, y }) => [x, y])).toEqual(before.map(({ x, y }) => [x, y]))
})

test.each([
  ['short words', 60, 600, false, 'word-seed'],
  ['long ones that fill the whole canvas', 170, 600, false, 'word-seed'],
  ['few words under each of many names', 90, 150, true, 'word-seed'],
  ['one text under each of many names', 90, 150, true, 'text'],
] as const)('among somebody’s flood of %s, everybody else’s come into sight, and little moves for them', (...given) => {
  const [, height, count, isSurplus, kind] = given
  const said = saidBy('bot', kind === 'text' ? count : 50, count).map((one) => ({ ...one, isSurplus }))
  const words = ['Frog', 'Photosynthesis', `BOT SAID ${count - 1}`]
  const [flood, all] = [
    build(said, kind),
    build([...said, ...words.map((answer) => ({ from: `child ${answer}`, answer }))], kind),
  ]
  const sizes = sizesOf(all, (index) => (index < count ? height : 60))
  const before = spreadBubbles(flood, sizes, new Map(), [anchor])
  const after = spreadBubbles(all, sizes, drawn(before, sizes, flood), [anchor])

  const again = spreadBubbles(all, sizes, drawn(after, sizes, all), [anchor])
  const placesOf = (bubbles: BubbleRecord[]) => bubbles.slice(-words.length).map(({ x, y }) => [x, y])
  expect(placesOf(again)).toEqual(placesOf(after))

  const boxes = after.map((one) => ({ ...boxOf(one, sizes.get(one.id)), text: one.value?.text }))
  for (const own of boxes.filter(({ text }) => ['Frog', 'Photosynthesis', `bot said ${count - 1}`].includes(text!))) {
    const { left, right, top, bottom } = own
    expect([left > -920, right < 920, top > -520, bottom < 520]).not.toContain(false)
    const covers = (box: typeof own) => box.left < right && left < box.right && box.top < bottom && top < box.bottom
    expect(boxes.filter(covers)).toEqual([own])
  }
  const moved = before.filter(({ x, y }, index) => x !== after[index]!.x || y !== after[index]!.y)
  expect(moved.filter(({ x, y }) => Math.abs(x) < 920 && Math.abs(y) < 520).length).toBeLessThan(6)
})

test.each([
  ['a word', 'word-seed', 60, 60],
  ['a word with its names', 'word-seed', 90, 600],
  ['a word among long ones that fill the whole canvas', 'word-seed', 60, 600, { width: 350, height: 190 }],
  ['a word beside a few who say many', 'word-seed', 60, 160, undefined, 20],
  ['a word with its names beside a few who say many', 'word-seed', 90, 160, undefined, 20],
  ['a text', 'text', 60, 60],
  ['a text with its names', 'text', 130, 300],
] as const)('whoever came first finds room in sight for %s, whatever number has answered before', (...given) => {
  const [, kind, height, count, long, guests = Math.min(count, 300)] = given
  const crowd = saidBy('guest', guests, count).map((one, index) => ({ ...one, guestsBefore: (index % guests) + 3 }))
  const first = ['Frog', 'Newt', 'Toad'].map((answer, guestsBefore) => ({ from: answer, answer, guestsBefore }))
  const answers = build([...crowd, ...first], kind)
  // In a hall the teacher has put words where theirs would lie.
  const own = (kind === 'text' || guests < 30 ? [] : answers.slice(count)).map((one) => ({
    ...one,
    id: `own ${one.id}`,
    componentId: 'own',
  }))
  const [early, all] = [
    [...build(crowd, kind), ...own],
    [...answers.slice(0, count), ...own, ...answers.slice(count)],
  ]
  const sizes = sizesOf(all, () => height)
  if (long) for (const { id } of answers.slice(0, count)) sizes.set(id, long)
  const before = spreadBubbles(early, sizes, new Map(), [anchor])
  const after = spreadBubbles(all, sizes, drawn(before, sizes, early), [anchor])
  for (const spread of [after, spreadBubbles(all, sizes, new Map(), [anchor])])
    expect(spread.slice(early.length).filter((one) => !isInSight(boxOf(one, sizes.get(one.id)), anchor))).toEqual([])
  // In a hall nothing makes room for them: the teacher may be sorting it.
  const placesOf = (bubbles: BubbleRecord[]) => bubbles.slice(0, count).map(({ x, y }) => [x, y])
  if (count === 60) expect(placesOf(after)).toEqual(placesOf(before))
})

test('a flood of answers keeps the board only for a moment, and those of four classes all find room', () => {
  const flood = Array.from({ length: 2000 }, (_, index) => answer(0, { id: `${index}`, x: (index % 50) * 40 }))
  const sizes = sizesOf(flood, (index) => 60 + (index % 30))
  const before = performance.now()
  spreadBubbles(flood, sizes, new Map())
  expect(performance.now() - before).toBeLessThan(20_000)
  const spread = spreadBubbles(flood.slice(0, 120), sizes, new Map())
  const places = spread.map(({ x, y }) => `${x} ${y}`)
  expect(new Set(places).size).toBe(120)
}, 60_000)
