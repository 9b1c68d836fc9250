import { expect, test } from 'vitest'
import { CanvasView } from './CanvasView.ts'

test('answers beyond the edge come into sight, as far as they can still be read', () => {
  const view = new CanvasView()
  const middle = { x: 0, y: 0 }
  const at = (x: number, y = 0) => ({ left: x - 50, right: x + 50, top: y - 50, bottom: y + 50 })
  const scaleWith = (key: string, ...boxes: ReturnType<typeof at>[]) => {
    view.makeRoom(key, middle, boxes)
    return view.scale
  }
  expect([scaleWith('first', at(300)), view.focus]).toEqual([1, middle])
  const smaller = scaleWith('first', at(300), at(800))
  expect(smaller).toBeLessThan(1)
  expect(view.focus.x + view.size.width / smaller / 2).toBeGreaterThan(850)
  expect(scaleWith('first', at(300))).toBe(smaller)
  view.panTo({ x: -100, y: 0 })
  expect(view.focus.x).toBe(-100)

  view.lookAt(middle)
  expect(scaleWith('names below bars', at(0, 2000))).toBe(0.6)
  // The bars above them stay in sight.
  expect(view.focus.y - view.size.height / view.scale / 2).toBeCloseTo(-310)
  expect(scaleWith('second', at(300))).toBe(1)
})
