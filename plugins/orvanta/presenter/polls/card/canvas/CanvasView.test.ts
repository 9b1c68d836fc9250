import { expect, test } from 'vitest'
import { CanvasView } from './CanvasView.ts'

test('answers beyond the edge come into sight, as far as they can still be read', () => {
  const view = new CanvasView()
  const middle = { x: 0, y: 0 }
  const scaleWith = (pollId: string, ...places: number[]) => {
    view.makeRoom(
      pollId,
      middle,
      places.map((x) => ({ id: `${x}`, x, y: 0 })),
    )
    return view.scale
  }
  expect(scaleWith('first', 300)).toBe(1)
  const smaller = scaleWith('first', 300, 700)
  expect(smaller * (700 + 700)).toBeLessThan(view.size.width)
  expect(scaleWith('first', 300)).toBe(smaller)
  expect(scaleWith('first', 2000)).toBe(0.6)
  expect(scaleWith('second', 300)).toBe(1)
})
