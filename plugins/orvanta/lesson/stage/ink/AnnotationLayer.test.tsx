// @vitest-environment happy-dom
import { act } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import type { Component } from '../../model/Component.ts'
import type { Card } from '../../model/Lesson.ts'
import { CardView, type CardViewProps } from '../card/CardView.tsx'
import { CARD_MODES } from '../card/modes.ts'
import { flushPendingChanges, hasPendingChanges } from '../card/pendingChanges.ts'
import { cardOf, cardPage, componentOf } from '../card/testCard.tsx'
import { boardDrag, boardTouch } from '../controls/testInput.ts'
import * as drawing from './drawStrokes.ts'
import { PenState } from './PenState.ts'

const { draw, find, events, handlers } = cardPage()

/**
 * The props come last, so a test can override the defaults, such as annotateEnable. A second call
 * draws over the first, which is how tests change the card or the tool.
 */
const show = (model: Card, props: CardViewProps = {}) =>
  draw(<CardView {...handlers} model={model} mode={CARD_MODES.BUILDER} editable annotateEnable {...props} />)
const layer = () => find('[data-layer="annotable-layer"]')!
/**
 * Gathers the components of all events so far, in order. Events that carry none add nothing.
 */
const created = () => events.flatMap(({ data }) => (data?.components ?? []) as Component[])
/**
 * Runs inside act, so that what the timers change in React is applied before the next expectation.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds))
/**
 * A whole stroke, from press to lift, whose box is 50 by 30 at (10, 10). Its default identifier
 * differs from the 2 of the finger that tests hold down beside it.
 */
const write = (identifier = 1, target: Element = layer()) => boardDrag(target, [10, 10], [60, 40], { identifier })
const inShell = () => vi.spyOn(DesktopBridge, 'isEmbeddedInsideDesktop').mockReturnValue(true)

beforeEach(() => {
  // The delay before ink is handed over is checked to the millisecond, which real timers could not
  // give.
  vi.useFakeTimers()
  // PenState outlives a test, so a mode left by the previous one has to be replaced.
  PenState.penMode = 'PEN'
})
// The service is a static property and would otherwise answer in later tests too.
afterEach(() => delete DesktopBridge.recognitionService)

test('two fingers give two strokes, handed over together a while after the last has lifted, above all else', async () => {
  await show(cardOf('c', [{ ...componentOf('a', 'shape'), ordinal: 35 }]))
  boardTouch(layer(), 'touchstart', [200, 200], { identifier: 2 })
  write()
  // Finger 2 is still down, so even ten times the delay hands over nothing: the wait counts from
  // the last lift.
  await wait(5000)
  boardTouch(layer(), 'touchend', [250, 200], { identifier: 2 })
  await wait(499)
  expect(events).toEqual([])
  await wait(1)
  expect(events.map(({ type }) => type)).toEqual(['component:batch_create'])
  // The top component has ordinal 35, and each stroke goes 10 above the one before. The stroke
  // that finished first comes first.
  expect(created()).toMatchObject([
    { type: 'scribble', ordinal: 45, styles: { left: 10, top: 10, width: 50, height: 30 } },
    { type: 'scribble', ordinal: 55 },
  ])
  expect(created().filter(({ blob }) => blob.annotationCache)).toEqual([])
})

// Each entry is one way of leaving, run while one stroke is finished and another is still under
// the finger.
test.each<[string, () => unknown]>([
  ['another card is shown', () => show(cardOf('other'))],
  ['the card goes', () => draw(null)],
  ['the tool changes', () => show(cardOf('c'), { annotateEnable: false })],
  ['the page is hidden', () => window.dispatchEvent(new Event('pagehide'))],
  ['an undo asks for it', flushPendingChanges],
])('waiting ink and the stroke under way go to their own card when %s', async (_, leave) => {
  await show(cardOf('c'))
  write()
  boardTouch(layer(), 'touchstart', [200, 200], { identifier: 2 })
  await leave()
  // One event holds both strokes, although finger 2 never lifted, and it names card c even when
  // another card is shown by then.
  expect(events.map(({ data }) => [data!.cardId, data!.components!.length])).toEqual([['c', 2]])
})

test('a press beside the card finds all finished ink on it, and one on the card lets its writer go on', async () => {
  await show(cardOf('c'))
  write()
  boardTouch(layer(), 'touchstart', [200, 200], { identifier: 2 })
  // The press on the card must neither hand over ink nor end the stroke of finger 2. It adds no
  // stroke of its own either, as the final count of two shows.
  layer().dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, button: 2 }))
  expect(events).toEqual([])
  // Only the finished stroke goes now. The one under way follows 500 ms after its own lift.
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  expect(created()).toHaveLength(1)
  boardTouch(layer(), 'touchend', [250, 200], { identifier: 2 })
  await wait(500)
  expect(created()).toHaveLength(2)
})

test('whoever colours a picture without a pause hands the ink over before it is too much for one message', async () => {
  await show(cardOf('c'))
  const scribble = () => {
    // Every event brings 1500 points at once through getCoalescedEvents, so a few events make a
    // very long stroke.
    const reports = Array.from({ length: 1500 }, (_, at) => ({ clientX: at % 2 ? 60 : 10, clientY: at }))
    const report = (type: string) =>
      Object.assign(new PointerEvent(type, { pointerId: 3, button: 0 }), { getCoalescedEvents: () => reports })
    for (const type of ['pointerdown', 'pointermove', 'pointerup']) layer().dispatchEvent(report(type))
  }
  scribble()
  scribble()
  expect(created()).toEqual([])
  // No time passes in this test, so it is the amount of ink, not the delay, that makes the third
  // stroke send all three.
  scribble()
  expect(created()).toHaveLength(3)
})

test('a stroke can be undone before it is handed over', async () => {
  await show(cardOf('c'))
  expect(hasPendingChanges()).toBe(false)
  write()
  expect([hasPendingChanges(), events]).toEqual([true, []])
  await wait(500)
  expect([hasPendingChanges(), events.length]).toEqual([false, 1])
})

test('a card that goes gives the memory of its canvases back at once', async () => {
  await show(cardOf('c'))
  // Collected beforehand, as the layer can no longer be found once the card is gone. A width of 0
  // drops a canvas's bitmap without waiting for garbage collection.
  const canvases = [...layer().querySelectorAll('canvas')]
  await draw(null)
  expect(canvases.map(({ width }) => width)).toEqual([0, 0])
})

test("a co-editor's stroke is painted beneath waiting ink; our own come back without a redraw", async () => {
  // Stands in for a drawing context: whatever is read is a function that does nothing. The set
  // trap has to return true, as assignments would throw in strict mode otherwise.
  const context = new Proxy({}, { get: () => () => {}, set: () => true })
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never)
  const paint = vi.spyOn(drawing, 'drawStrokes')
  // Reads the strokes given to the latest painting. Ink that has not been handed over has no id
  // yet.
  const painted = () => paint.mock.lastCall?.[1].map(({ id }) => id ?? 'waiting')
  await show(cardOf('c'))
  write()
  const theirs = componentOf('theirs', 'scribble', { __groups: [] })
  await show(cardOf('c', [theirs]))
  expect(painted()).toEqual(['theirs', 'waiting'])

  await wait(500)
  // From here on only new paintings count, so undefined below means that the returning stroke
  // caused none.
  paint.mockClear()
  await show(cardOf('c', [theirs, { ...created()[0]!, id: 'ours' }]))
  await wait(5000)
  expect(painted()).toBeUndefined()
  // Taking our stroke away does need a painting, since its ink is still on the canvas.
  await show(cardOf('c', [theirs]))
  expect(painted()).toEqual(['theirs'])
})

test('all ink is painted anew after the graphics card has lost it', async () => {
  const context = new Proxy({}, { get: () => () => {}, set: () => true })
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never)
  const paint = vi.spyOn(drawing, 'drawStrokes')
  const ink = Array.from({ length: 50 }, (_, at) => componentOf(`${at}`, 'scribble', { __groups: [] }))
  await show(cardOf('c', ink))
  paint.mockClear()
  // The event is dispatched without waiting, so the repainting has to happen within its listener,
  // and with all 50 strokes.
  find('.ov-ink-layer canvas')!.dispatchEvent(new Event('contextrestored'))
  expect(paint.mock.lastCall?.[1]).toHaveLength(50)
})

test('a cancelled stroke is kept, and a contact that the system and the board both report is drawn once', async () => {
  await show(cardOf('c'), { reportsAtOnce: true })
  const pointer = (type: string) =>
    layer().dispatchEvent(new PointerEvent(type, { pointerId: 3, button: 0, clientX: 11, clientY: 11 }))
  // The pointer goes down a pixel from where the touch begins and is cancelled after the touch has
  // ended, so both reports overlap in time and place.
  pointer('pointerdown')
  write()
  pointer('pointercancel')
  expect(created()).toHaveLength(1)
})

// The eraser's width comes from the larger radius of the contact, 2 × 7 = 14, and is 2 when no
// radii are reported.
test.each([
  ['pen', 100_001, {}, { fill: '#1b57f2', fine: 0, opacity: 1 }],
  ['eraser', 200_001, { radiusX: 7, radiusY: 4 }, { fine: 14, opacity: 1 }],
  ['eraser of no size', 200_001, {}, { fine: 2, opacity: 1 }],
])("in the shell the board's %s works on a component whatever the tool", async (_, identifier, radii, look) => {
  inShell()
  // A mode that fits none of the rows shows that the identifier decides on the tool, not the
  // chosen pen.
  PenState.penMode = 'HIGHLIGHTER'
  await show(cardOf('c', [componentOf('a', 'shape')]), { annotateEnable: false, reportsAtOnce: true })
  boardDrag(find('[data-component-id="a"]')!, [20, 20], [60, 40], { identifier, ...radii })
  const { points: _points, ...group } = created()[0]!.blob.__groups![0]!
  expect([events.length, group]).toEqual([1, look])
})

// With annotateEnable off a finger draws nothing, so the absence of events shows that 100,001 was
// not taken for the pen.
test('outside the shell the same numbers are fingers', async () => {
  await show(cardOf('c'), { annotateEnable: false, reportsAtOnce: true })
  write(100_001, find('.ov-card-background')!)
  expect(events).toEqual([])
})

test.each<[string, unknown, string[]]>([
  ['becomes the shape that is seen in it', [[{ model: 'square', primitives: [{ type: 'line' }] }]], ['shape']],
  ['vanishes when the answer has no primitives', [[{ model: 'square', primitives: [] }]], []],
  ['vanishes when none is seen', [], []],
  ['stays ink where nobody can look at it', undefined, ['scribble']],
])("the shape pen's stroke %s", async (_, answer, types) => {
  // An empty answer is still an array and thus truthy, so the service is installed and sees
  // nothing. Only undefined leaves it out.
  if (answer) DesktopBridge.recognitionService = { recognizeShapes: () => answer, recognizeText: () => [] }
  PenState.penMode = 'SHAPE_RECOGNITION'
  await show(cardOf('c'))
  write()
  await wait(500)
  expect(created().map(({ type }) => type)).toEqual(types)
})

test('the recognising pens share the pen’s colour and width; the eraser has its own style and no colour', () => {
  // The mode has to be assigned first, as the values after it are stored for the pen that is
  // current. They are set for text recognition and read back under PEN, where a width of 0 becomes
  // 1.
  Object.assign(PenState, { penMode: 'TEXT_RECOGNITION', penColor: 'red', penWidth: 0, annotationMode: 'VERTICAL' })
  const read = (penMode: typeof PenState.penMode) => {
    PenState.penMode = penMode
    return [PenState.penColor, PenState.penWidth, PenState.annotationMode]
  }
  expect([read('HIGHLIGHTER'), read('ERASER'), read('PEN')]).toEqual([
    ['#33ffff', 5, 'VERTICAL'],
    [undefined, 5, 'FREEHAND'],
    ['red', 1, 'VERTICAL'],
  ])
  // The mode is PEN again after the last read, so this puts back the pen's colour and style, which
  // beforeEach does not reset.
  Object.assign(PenState, { penColor: '#1b57f2', annotationMode: 'FREEHAND' })
})
