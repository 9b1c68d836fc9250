/*
 * Checks which scale and focus CanvasView chooses for the boxes it has to show, on screens from a
 * phone to a board, and that new sizes of bubbles reach observers together. Most tests set a size,
 * call makeRoom with boxes and compare the edges of the view with those of the boxes. makeRoom
 * gets a key as well, and the first test relies on what happens when that key stays the same.
 */
import { autorun } from 'mobx'
import { expect, test, vi } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { Edges } from '#foundation/utils/geometry.ts'
import { BUBBLE_TYPES } from '../model/BubbleRecord.ts'
import { listGridPositions } from '../model/grid.ts'
import { boxOf, spreadBubbles } from '../model/spreadBubbles.ts'
import { CanvasView } from './CanvasView.ts'

/**
 * A box 100 high around a point; at(300) reaches from 250 to 350 across.
 */
const at = (x: number, y = 0, width = 100) => boxOf({ x, y }, { width, height: 100 })

test('a poll fills the view, and more answers come into sight as far as they can still be read', () => {
  const view = new CanvasView()
  const scaleWith = (key: string, ...boxes: Edges[]) => {
    view.makeRoom(key, boxes)
    return view.scale
  }
  view.lookAt({ x: 500, y: 0 })
  // The boxes count from the point looked at: their middle is 150, so the focus is 500 + 150.
  // Width alone would allow 1100 / 460 ≈ 2.39, but the scale ends at 2.
  expect([scaleWith('two answers', at(0), at(300)), view.focus]).toEqual([2, { x: 650, y: 0 }])
  // From -350 to 350 is 700, and 30 on either side makes 760.
  expect(scaleWith('a class', at(-300), at(300))).toBeCloseTo(1100 / 760)
  const smaller = scaleWith('a class', at(-300), at(800))
  // The last box ends at 850, and with the 30 beside it the view has to reach 880 from the point
  // looked at.
  expect(view.focus.x + view.size.width / smaller / 2).toBeCloseTo(500 + 880)
  // With the same key, fewer boxes do not zoom in again.
  expect(scaleWith('a class', at(-300))).toBe(smaller)
  // Under a new key the moved boxes count for the scale: they span the same 760 as above.
  view.makeRoom('sorted', [at(0)], { moved: [at(-300), at(300)] })
  expect(view.scale).toBeCloseTo(1100 / 760)
  // Under the same key, moved boxes that reach further leave the scale alone.
  view.makeRoom('sorted', [at(0)], { moved: [at(-500), at(300)] })
  expect(view.scale).toBeCloseTo(1100 / 760)
  view.panTo({ x: -100, y: 0 })
  // panTo takes a place on the canvas, not one relative to lookAt.
  expect(view.focus.x).toBe(-100)

  view.lookAt({ x: 0, y: 0 })
  expect(scaleWith('names below bars', at(0), at(0, 2000))).toBe(0.49)
  // The bars above them stay in sight.
  expect(view.focus.y - view.size.height / view.scale / 2).toBeCloseTo(-310)
})

test.each([
  ['drawings', QUESTION_TYPES.CREATIVE_RESPONSE, { width: 240, height: 202 }, 900],
  ['words', QUESTION_TYPES.SHORT_TEXT, { width: 284, height: 140 }, 1015],
] as const)('a class’s thirty %s with names are all in sight on a board', (of, { id: typeId }, size, height) => {
  const view = new CanvasView()
  view.resize({ width: 1920, height })
  const places = listGridPositions(typeId, { x: 0, y: 0 })
  const answers = Array.from({ length: 30 }, (_, index) => {
    const { x, y } = places.next().value
    return { id: `${index}`, type: BUBBLE_TYPES.CREATIVE_RESPONSE, color: '', pollId: 'poll', x, y }
  })
  const question = { ...answers[0]!, id: 'card', type: BUBBLE_TYPES.POLL_CARD, x: 0, y: -270 }
  const sizes = new Map([...answers.map(({ id }) => [id, size] as const), ['card', { width: 462, height: 291 }]])
  const boxes = spreadBubbles([question, ...answers], sizes, new Map()).map((one) => boxOf(one, sizes.get(one.id)))
  // Each box mirrored at the line y = 0: one from 100 to 240 becomes one from -240 to -100. The
  // view thus makes room above as well as below.
  const opposite = boxes.map((box) => ({ ...box, top: -box.bottom, bottom: -box.top }))
  view.makeRoom('poll', [...boxes, ...opposite], { of })
  const { focus, scale } = view
  const [reachX, reachY] = [1920 / scale / 2, height / scale / 2]
  // The smallest distance from an edge of the box to the same edge of the view; at 0 or more the
  // whole box is in sight.
  const isSeen = ({ left, right, top, bottom }: Edges) =>
    Math.min(left - focus.x + reachX, focus.x + reachX - right, top - focus.y + reachY, focus.y + reachY - bottom) >= 0
  // Comparing the list itself makes a failure name the boxes that are out of sight.
  expect(boxes.filter((box) => !isSeen(box))).toEqual([])
})

test('a phone shows all of the question, and the answers beside it as far as there is room', () => {
  const view = new CanvasView()
  view.resize({ width: 330, height: 276 })
  // 464 wide around -500, so from -732 to -268.
  const question = at(-500, 0, 464)
  view.makeRoom('poll', [question, at(0, 0, 480), at(480, 0, 480)])
  const reach = view.size.width / view.scale / 2
  expect(view.focus.x - reach).toBeLessThan(question.left)
  // 240 is half the width of an answer.
  expect(view.focus.x + reach).toBeGreaterThan(question.right + 240)
})

test('a phone shows all bars of a scale beside their question', () => {
  const view = new CanvasView()
  view.resize({ width: 330, height: 276 })
  const bars = boxOf({ x: 0, y: 0, type: BUBBLE_TYPES.OVERVIEW, hasPollCard: true }, { width: 700, height: 192 })
  view.makeRoom('poll', [at(-205, 0, 299), bars], { of: 'bars' })
  expect(view.focus.x + view.size.width / view.scale / 2).toBeGreaterThan(bars.right)
})

test.each([
  ['a laptop', { width: 1280, height: 720 }],
  ['a board', { width: 1920, height: 1080 }],
])('on %s, strip and tools cover nothing of a poll with five bars', (_, screen) => {
  const view = new CanvasView()
  // The second argument is what is covered at the top and the bottom. A laptop has 720 - 258 - 88
  // = 374 pixels left in between.
  view.resize(screen, { top: 258, bottom: 88 })
  const bars = boxOf({ x: 0, y: 0, type: BUBBLE_TYPES.OVERVIEW, hasPollCard: true }, { width: 568, height: 192 })
  view.makeRoom('poll', [at(-205, 0, 299), bars])
  // From canvas to screen: at a scale of 0.5, a point 100 below the focus is 50 below the middle.
  const toScreen = (y: number) => screen.height / 2 + (y - view.focus.y) * view.scale
  expect(toScreen(bars.top)).toBeGreaterThan(258)
  expect(toScreen(bars.bottom)).toBeLessThan(screen.height - 88)
})

test('answers that take another size together have the card drawn anew once', () => {
  const watches: { change: () => void }[] = []
  // Plays ResizeObserver: change() reports its watched elements in a single call.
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
  // Put in place before the view is made, so that the view cannot get hold of the real observer.
  vi.stubGlobal('ResizeObserver', Watch)
  const view = new CanvasView()
  const elements = ['a', 'b', 'c'].map((bubbleId) => ({ dataset: { bubbleId }, offsetWidth: 100, offsetHeight: 40 }))
  for (const element of elements) view.watchBubble(element.dataset.bubbleId, element as unknown as HTMLElement)
  const drawn: number[][] = []
  // Runs at once and again after each change of the sizes, so drawn gets one list per redraw.
  const stop = autorun(() => drawn.push(Array.from(view.sizes.values(), ({ height }) => height)))
  // The elements all have their new height before the first report.
  for (const element of elements) element.offsetHeight = 90
  for (const watch of watches) watch.change()
  stop()
  vi.unstubAllGlobals()
  // One list from the start and one from the change. Sizes stored one at a time would leave mixed
  // lists between them, such as 90, 40, 40.
  expect(drawn).toEqual([
    [40, 40, 40],
    [90, 90, 90],
  ])
})
