// @vitest-environment happy-dom

import { act, type ComponentType } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PollUploadService } from '#drive/uploads/PollUploadService.ts'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { LessonActiveCardStore, LessonEditStore, LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import type { Component } from '#lesson/model/Component.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { PenState } from '#lesson/stage/ink/PenState.ts'
import { root } from '#strings/root.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { card, component } from '../testing/records.ts'
import { findButton, press, render } from '../testing/render.ts'
import type { Needs } from './frame/ToolBar.tsx'
import * as tools from './lessonTools.ts'

// The notice is mocked so that the photo test can check the arguments it was called with.
vi.mock('#foundation/notices/showNotice.ts')

/**
 * One array serves all tests, and raise closes over it. It therefore has to be emptied in place,
 * as beforeEach does by setting its length to 0.
 */
const events: EditEvent[] = []
const raise = (event: EditEvent) => events.push(event)
const raised = (type: string) => events.filter((event) => event.type === type).map(({ data }) => data)
/**
 * It takes the first range input on the page, so only one panel with a slider should be open when
 * it is used.
 */
const slider = () => document.querySelector<HTMLInputElement>('input[type=range]')!

/**
 * The card and the selection change within one act, so the tools have settled on both before a
 * test goes on. Without a second argument the selection is emptied.
 */
function turnTo(next: Card, selected: Component[] = []): void {
  act(() => {
    LessonActiveCardStore.setCard(undefined, [next], next)
    LessonEditStore.setCurrentComponents(selected)
  })
}

/**
 * Card and component events go to the same recorder, so their order across both kinds can be
 * checked. No onExit or onNavigate is handed over.
 */
async function show(...shown: ComponentType<Needs<'onCardEvent' | 'onComponentEvent'>>[]): Promise<void> {
  await render(
    [...shown.entries()].map(([key, Tool]) => <Tool key={key} onCardEvent={raise} onComponentEvent={raise} />),
  )
}

// The stores outlive a test, so the tool store is reset and a card with the id "first" is made
// active before each one. Tests that expect "first" in an event rely on this.
beforeEach(() => {
  vi.useFakeTimers()
  events.length = 0
  LessonToolStore.reset()
  turnTo(card('first'))
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('the eraser has settings of its own, and the pen comes back as it was', async () => {
  await show(tools.ToolPen, tools.ToolEraser)
  await press('Pen: Options', 'Highlighter', '#ff0000')
  // A press outside closes the pen's panel. It has to be gone before slider() is used for the
  // eraser.
  await act(async () => document.body.dispatchEvent(new MouseEvent('mousedown')))
  await press('Eraser: Options', 'Vertical')
  await act(async () => typeText(slider(), '12'))
  expect(PenState).toMatchObject({ penMode: 'ERASER', penWidth: 12, annotationMode: 'VERTICAL' })
  // The pen's button is named after the last pen mode, so it is now found as "Highlighter", while
  // its tool name is still "Pen".
  await press('Highlighter')
  expect(PenState).toMatchObject({
    penMode: 'HIGHLIGHTER',
    penColor: '#ff0000',
    penWidth: 5,
    annotationMode: 'FREEHAND',
  })
  expect(LessonToolStore.toolName).toBe('Pen')
})

test('all ink goes in one event, and a card without ink raises none', async () => {
  await show(tools.ToolEraser)
  await press('Eraser: Options', 'Erase All Annotations')
  // The card has no ink, so nothing is raised, yet the panel is gone because it closes before the
  // card is looked at.
  expect([events, findButton('Erase All Annotations')]).toEqual([[], undefined])
  // Four components go in and three annotations are expected, so one of these types does not count
  // as ink.
  turnTo(card('inked', { components: ['scribble', 'shape', 'highlight', 'path'].map((type) => component(type, type)) }))
  await press('Eraser: Options', 'Erase All Annotations')
  expect(raised(CARD_EVENT.ANNOTATIONS_CLEARED)).toMatchObject([{ cardId: 'inked', annotations: { length: 3 } }])
})

test('on a poll card only the selector stays, and a disabled tool is not marked', async () => {
  await show(tools.ToolSelector, tools.ToolFill, tools.ToolTextRecognitionSelector)
  await press('Fill: Options')
  expect(findButton('Fill')?.getAttribute('aria-pressed')).toBe('true')
  turnTo(card('poll', { type: 'POLL' }))
  // The list also shows that the open fill panel has shut, since none of its buttons is left, and
  // that the recognition tool renders nothing here. Fill is still the active tool but reads
  // "false", because a disabled button is never marked. The caret has no pressed state at all,
  // hence null.
  expect(
    [...document.querySelectorAll('button')].map((one) => [one.title, one.disabled, one.getAttribute('aria-pressed')]),
  ).toEqual([
    ['Selector', false, 'false'],
    ['Fill', true, 'false'],
    ['Options', true, null],
  ])
})

test('a second shape within the pause is added when that is over, on the card of its press', async () => {
  await show(tools.ToolShapes)
  await press('Add Shape', 'Vertical line', 'Add Shape')
  expect(raised(COMPONENT_EVENT.BATCH_CREATE)).toMatchObject([
    { components: [{ styles: { top: 150, left: 400, width: 0 } }] },
  ])
  // The card changes before the timer runs, so the "first" expected below must have been kept from
  // the press. The delayed shape also lies 30 lower than the one before it, at 180 and not 150.
  turnTo(card('second'))
  await act(() => vi.advanceTimersByTimeAsync(350))
  expect(raised(COMPONENT_EVENT.BATCH_CREATE)[1]).toMatchObject({
    cardId: 'first',
    components: [{ styles: { top: 180 } }],
  })
  // A polyline is not added at once: the count of events stays at 2 and it becomes the active tool
  // instead.
  await press('Add Shape: Options', 'Polyline')
  expect([raised(COMPONENT_EVENT.BATCH_CREATE).length, LessonToolStore.toolName]).toEqual([2, 'Polyline'])
})

/** The styles that the last edit has written, by component. */
function written(): Record<string, unknown>[] {
  // Only the last style event counts. If none was raised, entries is undefined and the map below
  // throws, which fails the test.
  const entries = raised(COMPONENT_EVENT.BATCH_STYLES_UPDATE).at(-1)?.components as { changes: { styles: never[] } }[]
  return entries.map(({ changes }) =>
    Object.fromEntries(changes.styles.flat().map(({ property, value }) => [property, value])),
  )
}

test('a pick gives all selected components the look that the first has now', async () => {
  const shape = (fill: string) =>
    component('a', 'shape', { styles: { fill, strokeWidth: 3, strokeDashArray: [5, 5] as never } })
  await show(tools.ToolComponentProperties)
  // The same component is selected twice, first red and then green, so a look kept from the first
  // selection would show up as red.
  turnTo(card('c'), [shape('#ff0000')])
  turnTo(card('c'), [shape('#00ff00'), component('b', 'image')])
  await press('Component Properties', 'Border Color', '#000000')
  // Index 1 is the image, which had no look of its own. Only the border colour was picked, yet it
  // also gets the green fill, the width 3 and the dashes, with [5, 5] written as "5 5".
  expect(written()[1]).toMatchObject({
    backgroundColor: 'rgba(0,255,0,1)',
    stroke: 'rgba(0,0,0,1)',
    borderWidth: 3,
    strokeDashArray: '5 5',
  })
  expect(LessonToolStore).toMatchObject({
    lastShapeComponentFill: 'rgb(0,255,0)',
    lastShapeComponentBorder: 'rgb(0,0,0)',
  })
})

test('a slider writes once, when it is let go, and keeps a colour that has only a name', async () => {
  await show(tools.ToolComponentProperties)
  turnTo(card('c'), [component('a', 'text', { styles: { backgroundColor: 'papayawhip' } })])
  await press('Component Properties')
  // A colour name matches none of the samples, so none is marked as selected.
  expect(document.querySelector('.color-sample.selected')).toBeNull()
  // Typing moves only the value in the store, to 40. The release of the pointer writes it, as the
  // fraction 40 / 100 = 0.4.
  await act(async () => typeText(slider(), '40'))
  expect([events, LessonToolStore.componentFillOpacity]).toEqual([[], 40])
  await act(async () => slider().dispatchEvent(new PointerEvent('pointerup', { bubbles: true })))
  expect(written()).toMatchObject([{ fill: 'papayawhip', fillOpacity: 0.4 }])
})

test("a student's phone has the commands as they stand", async () => {
  await show(tools.ToolUndo, tools.ToolRedo, tools.ToolLearnerMenu)
  turnTo(card('c'), [component('a'), component('b')])
  act(() => LessonToolStore.setHasUndo(true))
  await press('Menu')
  // The undefined for Exit means that no such button was found, since a button that exists has a
  // boolean there.
  expect(['Undo', 'Redo', 'Restore Card', 'Exit'].map((name) => findButton(name)?.disabled)).toEqual([
    false,
    true,
    false,
    undefined,
  ])
  await press('Delete', 'Undo')
  expect(events).toMatchObject([
    { type: COMPONENT_EVENT.REMOVE, data: { cardId: 'c', component: { id: 'a' } } },
    { type: CARD_EVENT.HISTORY_CHANGE, data: { isRedo: false } },
  ])
})

test('a late photo lands on the card where it was taken, and one for which the school has no room says so', async () => {
  const upload = vi.spyOn(PollUploadService, 'pollResourceUpload').mockResolvedValueOnce('/photo')
  // The promise is not awaited yet, so that the card can change while the upload is still under
  // way.
  const taken = tools.ToolCamera.captureReceived('AAAA', raise, true)
  turnTo(card('second'))
  await taken
  expect(upload.mock.calls[0]?.[1]).toBe('data:image/png;base64,AAAA')
  expect(events).toMatchObject([{ data: { cardId: 'first', component: { blob: { url: '/photo' } } } }])

  vi.spyOn(ErrorLog, 'error').mockReturnValue()
  // The upload now rejects with a message key. The count of events has to stay at 1, and the
  // notice shows the text that belongs to that key.
  upload.mockRejectedValueOnce(MESSAGE_KEYS.noRoom)
  await tools.ToolCamera.captureReceived('AAAA', raise, true)
  expect(events).toHaveLength(1)
  const text = root.security.errorCodes[MESSAGE_KEYS.noRoom]
  expect(showNotice).toHaveBeenCalledWith(expect.objectContaining({ type: 'error', text }))
})

test('a camera that is allowed after its panel has closed is stopped, and a refused one says so', async () => {
  // The test resolves this promise itself, which lets the permission arrive after Escape has
  // closed the panel. The second request for a camera is rejected at once.
  const permission = withResolvers<object>()
  const getUserMedia = vi.fn().mockReturnValueOnce(permission.promise).mockRejectedValueOnce(new Error('Refused'))
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  await show(tools.ToolCamera)
  await press('Camera')
  await act(async () => document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })))
  const stop = vi.fn()
  // The stream is a stand-alone object with one track, which is enough to see that the track is
  // stopped exactly once.
  await act(async () => permission.resolve({ getTracks: () => [{ stop }] }))
  expect(stop).toHaveBeenCalledOnce()

  await press('Camera')
  expect(document.body.textContent).toContain('There is no camera')
  // After a refusal there is nothing to take a picture with, but uploading one stays possible.
  expect([findButton('Take a picture'), findButton('Upload a picture')?.disabled]).toEqual([undefined, false])
})
