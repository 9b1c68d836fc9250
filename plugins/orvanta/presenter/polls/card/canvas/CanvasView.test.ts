import { autorun } from 'mobx'
import { expect, test, vi } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { type Anchor, BUBBLE_TYPES } from '../model/BubbleRecord.ts'
import { type Bounds, listGridPositions } from '../model/grid.ts'
import { boxOf, spreadBubbles } from '../model/spreadBubbles.ts'
import { besideStrip } from './besideStrip.ts'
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

test('thirty drawings with names are all in sight on a board', () => {
  const view = new CanvasView()
  view.resize({ width: 1920, height: 900 })
  const places = listGridPositions(QUESTION_TYPES.CREATIVE_RESPONSE.id, { x: 0, y: 0 } as Anchor)
  const bubbles = Array.from({ length: 30 }, (_, index) => {
    const { x, y } = places.next().value
    return { id: `${index}`, type: BUBBLE_TYPES.CREATIVE_RESPONSE, color: '', pollId: 'poll', x, y }
  })
  const size = { width: 240, height: 202 }
  const boxes = spreadBubbles(bubbles, new Map(bubbles.map(({ id }) => [id, size])), new Map()).map((one) =>
    boxOf(one, size),
  )
  view.makeRoom('drawings', { x: 0, y: 0 }, boxes, 'drawings')
  const { focus, scale } = view
  const [reachX, reachY] = [1920 / scale / 2, 900 / scale / 2]
  const isSeen = ({ left, right, top, bottom }: Bounds) =>
    Math.min(left - focus.x + reachX, focus.x + reachX - right, top - focus.y + reachY, focus.y + reachY - bottom) >= 0
  expect(boxes.filter((box) => !isSeen(box))).toEqual([])
})

test.each([
  ['a laptop', { width: 1280, height: 720 }, 838],
  ['a wider one', { width: 1366, height: 768 }, 838],
  ['a laptop, with names under the bars', { width: 1280, height: 720 }, 1038],
])('the strip in the corner of %s covers no number on five bars', (_, screen, width) => {
  const view = new CanvasView()
  view.resize(screen)
  const middle = { x: 0, y: 0 }
  const bars = boxOf({ ...middle, type: BUBBLE_TYPES.OVERVIEW }, { width, height: 360 })
  view.makeRoom('poll', middle, [besideStrip(bars, middle, view.size, view.largestScale)])
  const endOfNumber = width / 2 - 75
  expect(screen.width / 2 + endOfNumber * view.scale).toBeLessThan(screen.width - 300)
})

test('answers that take another size together have the card drawn anew once', () => {
  const watches: { change: () => void }[] = []
  class Watch {
    private readonly watched: HTMLElement[] = []
    change: () => void
    constructor(hear: (entries: { target: HTMLElement }[]) => void) {
      this.change = () => hear(this.watched.map((target) => ({ target })))
      watches.push(this)
    }
    observe(target: HTMLElement) {
      this.watched.push(target)
    }
  }
  vi.stubGlobal('ResizeObserver', Watch)
  const view = new CanvasView()
  const elements = ['a', 'b', 'c'].map((bubbleId) => ({ dataset: { bubbleId }, offsetWidth: 100, offsetHeight: 40 }))
  for (const element of elements) view.watchBubble(element.dataset.bubbleId, element as unknown as HTMLElement)
  const drawn: number[][] = []
  const stop = autorun(() => drawn.push(Array.from(view.sizes.values(), ({ height }) => height)))
  for (const element of elements) element.offsetHeight = 90
  for (const watch of watches) watch.change()
  stop()
  vi.unstubAllGlobals()
  expect(drawn).toEqual([
    [40, 40, 40],
    [90, 90, 90],
  ])
})
