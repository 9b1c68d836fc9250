import { expect, test } from 'vitest'
import { componentOf } from '../card/testCard.tsx'
import { fillCard, findFreePlace } from './findFreePlace.ts'

const holding = (left: number, top: number, width: number, height: number) => ({
  styles: { width: 1280, height: 720 },
  components: [componentOf('old', 'image', {}, { left, top, width, height })],
})

test('what is new lies beside what was there, on whichever side', () => {
  const column = holding(700, 50, 460, 600)
  expect(findFreePlace(column, { width: 400, height: 100 }, { left: 440, top: 310 })).toEqual({ left: 10, top: 10 })
  const picture = holding(440, 210, 400, 300)
  expect(fillCard(picture).left).toBeGreaterThanOrEqual(840)
})
