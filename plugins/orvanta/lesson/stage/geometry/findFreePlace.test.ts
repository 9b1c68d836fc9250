/*
 * Checks that the search for a free place gets round what already lies on a card, also with
 * thousands of components.
 */
import { expect, test } from 'vitest'
import { componentOf } from '../card/testCard.tsx'
import { fillCard, findFreePlace, findRoom } from './findFreePlace.ts'

const holding = (left: number, top: number, width: number, height: number) => ({
  styles: { width: 1280, height: 720 },
  components: [componentOf('old', 'image', {}, { left, top, width, height })],
})

test('what is new lies beside what was there, on whichever side', () => {
  // The column spans x 700 to 1160 and y 50 to 650. The wished place would reach x 840, and the
  // steps below it (660) and to its right (1170) leave the card, so the search starts again from
  // the corner.
  const column = holding(700, 50, 460, 600)
  expect(findFreePlace(column, { width: 400, height: 100 }, { left: 440, top: 310 })).toEqual({ left: 10, top: 10 })
  const picture = holding(440, 210, 400, 300)
  expect(fillCard(picture).left).toBeGreaterThanOrEqual(840)
})

test('a place is found at once on a huge card that a script has filled', () => {
  const specks = Array.from({ length: 3000 }, (_, index) => [30 * index, 30 * index, 1, 1] as const)
  // The halves take 50% and 49% of the card, less than the 70% from which a component is ground
  // for others, so both block and only the strip below 99,000 stays free.
  const halves = [[0, 0, 100_000, 50_000] as const, [0, 50_000, 100_000, 49_000] as const]
  const components = [...specks, ...halves].map(([left, top, width, height], index) =>
    componentOf(`${index}`, 'shape', {}, { left, top, width, height }),
  )
  const card = { styles: { width: 100_000, height: 100_000 }, components }
  expect(findRoom(card, { width: 400, height: 300 })?.top).toBeGreaterThanOrEqual(99_000)
})
