// @vitest-environment happy-dom

import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import type { Component } from '#lesson/model/Component.ts'
import { PenState } from '#lesson/stage/ink/PenState.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { card, component } from '../testing/records.ts'
import { findButton, press, render } from '../testing/render.ts'
import { BuilderToolsBar, type BuilderToolsBarProps } from './BuilderToolsBar.tsx'
import { nextShapePlace, type Place } from './shapes/newShape.ts'
import { newTextBox } from './text/newTextBox.ts'

/**
 * Renders the bar and records what it reports. Card and component events share one list, so a test
 * can check the order in which they were sent. `props` come last and can replace the card or a
 * handler.
 */
async function showBar(selected: Component[] = [], props: BuilderToolsBarProps = {}) {
  const [events, modes]: [EditEvent[], string[]] = [[], []]
  await render(
    <BuilderToolsBar
      selectedCard={card('c', { components: selected })}
      selectedComponents={selected}
      onCardEvent={(event) => events.push(event)}
      onComponentEvent={(event) => events.push(event)}
      onModeSelect={(mode) => modes.push(mode)}
      {...props}
    />,
  )
  return { events, modes }
}

// The selection must be cleared before the box is created, so the order of the two events matters.
test('a new text box ends the selection and the pen', async () => {
  const { events, modes } = await showBar([component('a'), component('b')])
  await press('Pen', 'Text')
  expect(events).toMatchObject([
    { type: COMPONENT_EVENT.CLEAR_SELECTION, data: { component: [{ id: 'a' }, { id: 'b' }] } },
    { type: COMPONENT_EVENT.CREATE, data: { cardId: 'c', component: { type: 'text' } } },
  ])
  // The first mode comes from mounting, the second from the pen, and the third from the return to
  // the default tool after creating.
  expect(modes).toEqual(['selector', 'pen', 'selector'])
  expect(findButton('Select')?.getAttribute('aria-pressed')).toBe('true')
})

// Pen, highlighter and eraser all report the mode `pen`, so `modes` couldn't tell them apart. The
// choice is read from the shared `PenState` instead.
test("the pen's button becomes the option that was chosen, and a drawing style leaves it selected", async () => {
  await showBar()
  await press('Pen: Options', 'Highlighter', 'Eraser', 'Highlighter')
  await press('Drawing Style', 'Draw straight horizontal lines')
  expect([PenState.penMode, PenState.annotationMode]).toEqual(['HIGHLIGHTER', 'HORIZONTAL'])
  expect(findButton('Highlighter')?.getAttribute('aria-pressed')).toBe('true')
})

// The selector stays enabled, because what the poll has brought can still be moved.
test('beside the answers of a poll nothing can be written', async () => {
  await showBar([], { isWhiteboard: true, selectedCard: card('poll', { type: 'POLL' }) })
  const isOff = (name: string) => findButton(name)?.matches(':disabled')
  expect(['Select', 'Text', 'Pen'].map(isOff)).toEqual([false, true, true])
})

// The vertical line is created at once and the bar returns to the selector. The polyline creates
// nothing here, so one event is expected, but it asks for a mode in which it can be drawn.
test('only the polyline asks for its mode', async () => {
  const { events, modes } = await showBar()
  await press('Shapes', 'Vertical line', 'Shapes', 'Polyline')
  expect(events).toMatchObject([{ data: { component: { blob: { url: 'vline' }, styles: { width: 0 } } } }])
  expect(modes).toEqual(['selector', 'selector', 'polyline'])
})

// Two values are typed before the slider is let go, so an edit for each step would show up as more
// than one event.
test('a slider previews while it moves, and edits once when it is let go', async () => {
  const onComponentAdjust = vi.fn()
  const { events } = await showBar([component('a', 'shape', { styles: { fill: '#ff0000' } })], { onComponentAdjust })
  await press('Opacity')
  const slider = document.querySelector<HTMLInputElement>('input[type=range]')!
  for (const value of ['70', '40']) await act(async () => typeText(slider, value))
  // Up to here the changes exist just as preview copies, the last with 40 percent as 0.4.
  expect(events).toEqual([])
  expect(onComponentAdjust.mock.lastCall?.[0].updatedComponents).toMatchObject([{ styles: { baseOpacity: 0.4 } }])

  // Letting go turns the preview into an edit: the fill `#ff0000` becomes `rgba(255,0,0,0.4)`.
  await act(async () => slider.dispatchEvent(new PointerEvent('pointerup', { bubbles: true })))
  expect(events).toMatchObject([
    {
      type: COMPONENT_EVENT.BATCH_STYLES_UPDATE,
      data: { components: [{ component: { styles: { fill: 'rgba(255,0,0,0.4)' } } }] },
    },
  ])
  // The empty list ends the preview, so the stage shows the card's own components again.
  expect(onComponentAdjust.mock.lastCall?.[0].updatedComponents).toEqual([])
})

// The bar moves a new spotlight to the top left corner. The revealer stood at top 40 and left 0,
// so `top` is the one style that differs, and it is sent before the new mode.
test('a revealer that becomes a spotlight covers the card again', async () => {
  const { events } = await showBar([
    component('r', 'revealer', { styles: { top: 40, left: 0 }, blob: { mode: 'revealer' } }),
  ])
  await press('Toggle Between Spotlight and Revealer')
  expect(events.map(({ data }) => data?.components)).toMatchObject([
    [{ changes: { styles: [[{ property: 'top', value: 0 }]] } }],
    [{ changes: { blob: [{ property: 'mode', value: 'spotlight' }] } }],
  ])
})

// Two shapes offer everything listed. A group among them leaves the alignment, and a single image
// has a border color and an opacity but nothing to align with.
test.each([
  [
    ['shape', 'shape'],
    ['Border Color', 'Border Style', 'Opacity', 'Align Top'],
  ],
  [['shape', 'group'], ['Align Top']],
  [['image'], ['Border Color', 'Opacity']],
  [[], []],
])('a selection of %j offers %j', async (types, offered) => {
  await showBar(types.map((type, index) => component(String(index), type)))
  expect(['Border Color', 'Border Style', 'Opacity', 'Align Top'].filter(findButton)).toEqual(offered)
})

// There is no ink, so Clear Annotations sends no event. Clear All then removes `a` and leaves the
// ruler, whose type is `tool`.
test('clearing keeps instruments, and sends nothing for ink that is not there', async () => {
  const { events } = await showBar([component('a'), component('ruler', 'tool')])
  await press('Clear', 'Clear Annotations', 'Clear', 'Clear All')
  expect(events).toMatchObject([{ type: COMPONENT_EVENT.BATCH_REMOVE, data: { components: [{ id: 'a' }] } }])
})

// The whole list of enabled buttons is compared, so a tool that ignores `readOnly` makes this
// fail, whichever it is.
test('a read-only bar offers nothing but the undo of a local lesson, at once', async () => {
  const { events } = await showBar([], { readOnly: true, hasUndo: true, isLocalApp: true })
  expect([...document.querySelectorAll('button:not([disabled])')]).toEqual([findButton('Undo')])
  await press('Undo')
  expect(events).toMatchObject([{ type: CARD_EVENT.HISTORY_CHANGE, data: { isRedo: false } }])
})

// On mounting, the whiteboard takes the pen where the builder takes the selector. Its bottom
// layout is empty, so that bar isn't drawn.
test('the whiteboard starts with the pen, in one bar', async () => {
  const { modes } = await showBar([], { isWhiteboard: true })
  expect([modes, document.querySelectorAll('.ov-tools-bar').length]).toEqual([['pen'], 1])
})

// The title ends at 50 + 130 = 180, and the first text follows at 190, with a gap of 10. Further
// ones go 70 lower each until 540. After that they cascade, 60 down and 20 to the right: 110/70,
// then 170/90.
test('a new text goes below what is there, however tall that has grown, and cascades on a full card', () => {
  const title = component('title', 'text', { styles: { top: 50, left: 50, width: 460, height: 130 } })
  const filled = card('c', { components: [title] })
  for (let count = 0; count < 200; count++) filled.components.push({ ...component(''), ...newTextBox(filled) })
  const places = filled.components.map(({ styles }) => `${styles.top} ${styles.left}`)
  expect(places.slice(1, 9)).toEqual([...[190, 260, 330, 400, 470, 540].map((top) => `${top} 50`), '110 70', '170 90'])
  // After 200 boxes the cascade has run out too, and new ones share the last place.
  expect(places.at(-1)).toBe(places.at(-2))

  // A picture doesn't push the text down: it still goes to 190, right below the title.
  const picture = component('picture', 'image', { styles: { top: 190, left: 0, width: 800, height: 400 } })
  expect(newTextBox(card('p', { components: [title, picture] })).styles).toMatchObject({ top: 190, left: 50 })
  // On a card 390 wide the box keeps 50 free on both sides, which leaves 290.
  const phone = card('phone', { styles: { width: 390, height: 700 } })
  expect(newTextBox(phone).styles).toMatchObject({ left: 50, width: 290 })
})

// The taken place 150/400 moves the first shape on by 30 both ways. Top and left wrap separately:
// the eighth shape is at top 180 + 7 × 30 = 390 while its left has gone back to 100, and the
// twelfth has its top back at 100 with left at 100 + 4 × 30 = 220.
test('shapes cascade past a taken place and wrap', () => {
  const taken = card('c', { components: [component('a', 'shape', { styles: { top: 150, left: 400 } })] })
  const places: Place[] = []
  for (let count = 0; count < 12; count++) places.push(nextShapePlace(taken, places.at(-1)))
  expect([places[0], places[7], places[11]]).toEqual([
    { top: 180, left: 430 },
    { top: 390, left: 100 },
    { top: 100, left: 220 },
  ])
})
