/*
 * Runs uncross on random line ends from fixed seeds, so that a failure can be repeated.
 */
import { expect, test } from 'vitest'
import { intersectLineSegments } from '#foundation/utils/geometry.ts'
import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { uncross } from './uncross.ts'

/**
 * Two columns of seven, 400 apart: index 8 stands at 400, 60.
 */
const ANCHORS = Array.from({ length: 14 }, (_, index) => ({ x: index < 7 ? 0 : 400, y: (index % 7) * 60 }))

test('no two lines cross afterwards, and a label without a line keeps its place', () => {
  for (let seed = 0; seed < 50; seed++) {
    const random = seededRandom(seed)
    const ends = ANCHORS.map((_, index) => (index === 3 ? undefined : { x: 20 + random() * 360, y: random() * 360 }))
    const order = uncross(ends, ANCHORS, (end) => end)
    const lines = order.flatMap((end, index) =>
      end ? [[ANCHORS[index]!.x, ANCHORS[index]!.y, end.x, end.y] as const] : [],
    )
    // Each line is also paired with itself, which must not be reported as a meeting.
    const meetings = lines.flatMap((one) => lines.map((other) => intersectLineSegments(...one, ...other)))
    expect(meetings.filter(({ onLine1, onLine2 }) => onLine1 && onLine2)).toEqual([])
    // Equal sets show that no end was lost or doubled in the exchanges.
    expect([order[3], new Set(order)]).toEqual([undefined, new Set(ends)])
  }
})
