/*
 * Checks how spreadBubbles moves bubbles apart once their drawn sizes are known. The tests pass it
 * the bubbles, their sizes by id and what was on the canvas before; an empty last map stands for a
 * first drawing. The results are compared as boxes, or by identity where a bubble must not be
 * touched.
 */
import { expect, test } from 'vitest'
import type { BubbleRecord } from './BubbleRecord.ts'
import { boxOf, spreadBubbles } from './spreadBubbles.ts'

/**
 * Six in a row, 240 by 104 apart: answer 7 stands at 240, 104.
 */
const answer = (index: number, more: Partial<BubbleRecord> = {}): BubbleRecord => ({
  ...{ id: `${index}`, type: 'TEXT_RESPONSE', color: '', pollId: 'poll' },
  ...{ x: (index % 6) * 240, y: Math.floor(index / 6) * 104 },
  ...more,
})
/**
 * A width of 220 fits the columns, but a height of 130 is more than the 104 between rows, so
 * neighbours overlap until they are spread.
 */
const sizesOf = (bubbles: BubbleRecord[], height: (index: number) => number) =>
  new Map(bubbles.map(({ id }, index) => [id, { width: 220, height: height(index) }]))
/**
 * Homes are the bubbles before spreading, matched by index, so both lists need the same order.
 */
const drawn = (bubbles: BubbleRecord[], sizes: ReturnType<typeof sizesOf>, homes: BubbleRecord[]) =>
  new Map(bubbles.map(({ id, x, y }, index) => [id, { x, y, home: homes[index]!, ...sizes.get(id)! }]))

test('thirty answers with names cover neither each other nor one that the teacher has put somewhere', () => {
  const bubbles = Array.from({ length: 30 }, (_, index) => answer(index, index === 8 ? { componentId: 'own' } : {}))
  const sizes = sizesOf(bubbles, (index) => (index === 7 ? 300 : 130))
  const spread = spreadBubbles(bubbles, sizes, new Map())
  const boxes = spread.map((bubble) => boxOf(bubble, sizes.get(bubble.id)))
  // Compares each pair once. Boxes that merely touch don't count as covering.
  const covered = boxes.flatMap((one, index) =>
    boxes
      .slice(index + 1)
      .filter((two) => one.left < two.right && two.left < one.right && one.top < two.bottom && two.top < one.bottom),
  )
  expect(covered).toEqual([])
  expect(spread[0]).toMatchObject({ x: 0, y: 0 })
  // A bubble with a componentId was placed by the teacher and comes back as the same record.
  expect(spread[8]).toBe(bubbles[8])
})

test('while the teacher sorts some answers, the others keep their places', () => {
  const bubbles = Array.from({ length: 12 }, (_, index) => answer(index))
  const sizes = sizesOf(bubbles, () => 130)
  const before = spreadBubbles(bubbles, sizes, new Map())
  const [first, ...others] = before
  // The first answer is dropped 20 to the right of answer 4's x. The others are passed at their
  // homes again, so only the earlier drawing can tell where they were.
  const moved = { ...first!, x: others[3]!.x + 20, componentId: 'own' }
  const after = spreadBubbles([moved, ...bubbles.slice(1)], sizes, drawn(before, sizes, bubbles))
  expect(after.slice(1).map(({ x, y }) => [x, y])).toEqual(others.map(({ x, y }) => [x, y]))
})

test('the question stands beside its bars, whatever their width, until the teacher moves it', () => {
  const bars = answer(0, { id: 'bars', type: 'OVERVIEW', componentId: 'bars', hasPollCard: true })
  const card = answer(0, { id: 'card', type: 'POLL_CARD', y: -270, hasBars: true })
  const rightOf = (bubbles: BubbleRecord[]) => boxOf(bubbles[0]!, { width: 297, height: 180 }).right
  for (const width of [250, 900]) {
    const gap = boxOf(bars, { width, height: 200 }).left - rightOf(spreadBubbles([card, bars], new Map(), new Map()))
    // This accepts a gap from 25 to just under 35. spreadBubbles isn't told the width, so the left
    // edge of the bars must not depend on it.
    expect(Math.round(gap / 10)).toBe(3)
  }
  const moved = { ...card, x: 500, componentId: 'own' }
  expect(spreadBubbles([moved, bars], new Map(), new Map())[0]).toBe(moved)
})

test('beside typed answers the question stands off those that a teacher sorted earlier, and stays while she sorts', () => {
  const question = answer(0, { id: 'card', type: 'POLL_CARD', y: -270 })
  const sizes = new Map([question, answer(1)].map(({ id }) => [id, { width: 462, height: 291 }]))
  const [free] = spreadBubbles([question], sizes, new Map())
  // A precision of -1 allows a difference of less than 5.
  expect(free).toMatchObject({ x: expect.closeTo(-500, -1), y: 0 })
  const sorted = answer(1, { x: free!.x, y: 0, componentId: 'own' })
  const [apart] = spreadBubbles([question, sorted], sizes, new Map())
  // Both boxes are 462 by 291, so a distance of about one full size in either direction keeps them
  // apart.
  expect(Math.abs(apart!.y) > 290 || Math.abs(apart!.x - free!.x) > 460).toBe(true)
  const shown = new Map([['card', { ...free!, home: question, width: 462, height: 291 }]])
  // The sorted answer now lies on the question, which stays because it was already drawn there.
  expect(spreadBubbles([question, sorted], sizes, shown)[0]).toMatchObject({ x: free!.x, y: 0 })
})

test('a flood of answers keeps the board only for a moment, and those of four classes all find room', () => {
  // There are 50 different places, so 40 answers lie on each of them.
  const flood = Array.from({ length: 2000 }, (_, index) => answer(0, { id: `${index}`, x: (index % 50) * 40 }))
  const sizes = sizesOf(flood, (index) => 60 + (index % 30))
  const before = performance.now()
  spreadBubbles(flood, sizes, new Map())
  expect(performance.now() - before).toBeLessThan(20_000)
  const spread = spreadBubbles(flood.slice(0, 120), sizes, new Map())
  const places = spread.map(({ x, y }) => `${x} ${y}`)
  // The first 120 answers start on those 50 places, and must end on 120.
  expect(new Set(places).size).toBe(120)
}, 60_000)
