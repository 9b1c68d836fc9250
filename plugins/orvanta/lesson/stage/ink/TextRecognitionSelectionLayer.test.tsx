// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { CardView } from '../card/CardView.tsx'
import { cardOf, cardPage, componentOf } from '../card/testCard.tsx'
import { mouseDrag } from '../controls/testInput.ts'
import { getSelectionBox } from './handwriting.ts'
import { type PenMode, PenState } from './PenState.ts'

const { draw, find, events, handlers } = cardPage()

/**
 * Without a fill, a stroke counts as the eraser's: strokesWithin passes it over, and withErasers
 * adds it back for the reading.
 */
const stroke = (id: string, left: number, fill?: string) =>
  componentOf(id, 'scribble', { __groups: [{ fill, points: [] }] }, { left, top: 100, width: 50, height: 40 })
/**
 * The middles lie at x 125, 145, 185 and 625, so a box from 50 to 300 holds all but the last. The
 * second is sent along to be read, but is not among the strokes that get replaced.
 */
const ink = [stroke('one', 100, 'red'), stroke('erased', 120), stroke('two', 160, 'red'), stroke('far', 600, 'red')]

async function boxIn(penMode: PenMode, answer: () => Promise<unknown>) {
  const recognizeText = vi.fn(answer)
  DesktopBridge.recognitionService = { recognizeText, recognizeShapes: () => [] }
  PenState.penMode = penMode
  await draw(<CardView {...handlers} model={cardOf('c', ink)} editable textRecognitionSelector />)
  // The async act lets the answer settle, so that the label or the notice is there when this
  // returns.
  await act(async () => mouseDrag(find('.ov-stage-surface')!, [50, 50], [300, 200]))
  return recognizeText
}

test.each<[PenMode, string]>([
  ['TEXT_RECOGNITION', '>a&#60;b</span>'],
  ['MATH_RECOGNITION', '<span class="mathquill-embedded-latex">a&#60;b</span>'],
])('%s: the best reading replaces the boxed strokes once it is accepted', async (mode, markup) => {
  const asked = await boxIn(mode, async () => [['a<b', 'acb']])
  expect([asked.mock.calls, events]).toEqual([[[ink.slice(0, 3), mode === 'MATH_RECOGNITION']], []])
  act(() => find('[aria-label="Replace the handwriting"]')!.click())
  // The text takes its place from the box around both pen strokes without a margin, hence 100 and
  // 100.
  expect(events).toMatchObject([
    { type: 'component:batch_remove', data: { components: [{ id: 'one' }, { id: 'two' }] } },
    { data: { component: { styles: { left: 100, top: 100 }, blob: { content: expect.stringContaining(markup) } } } },
  ])
})

test('a formula that cannot be read says so and keeps its ink', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await boxIn('MATH_RECOGNITION', () => Promise.reject(new Error('no engine')))
  expect(find('.ov-notice')!.textContent).toContain('recognize equation')
  expect([events, find('.ov-recognition-label')]).toEqual([[], null])
})

test('the selection box has a margin around all strokes', () => {
  const boxes = [
    { left: 10, top: 20, width: 100, height: 50 },
    { left: 200, top: 5, width: 30, height: 30 },
  ].map((box) => componentOf('', 'scribble', {}, box))
  // Together the strokes reach from 10 to 230 across and from 5 to 70 down. The default margin of
  // 15 makes that -5 to 245 and -10 to 85, so 250 by 95.
  expect([getSelectionBox(boxes), getSelectionBox([])]).toEqual([
    { top: -10, left: -5, width: 250, height: 95 },
    undefined,
  ])
})
