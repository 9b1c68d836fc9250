// @vitest-environment happy-dom
import { act } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { LocalLessonEditingController } from '../../commands/LocalLessonEditingController.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import { opClone, opHide, opMove, opShow } from '../../model/actions/runtime.ts'
import { applyChanges } from '../../model/applyChanges.ts'
import type { Component, ComponentActions } from '../../model/Component.ts'
import type { Lesson } from '../../model/Lesson.ts'
import type { PropertyChange, StyleChange } from '../../model/PropertyChange.ts'
import { CardView, type CardViewProps } from '../card/CardView.tsx'
import { CARD_MODES } from '../card/modes.ts'
import { cardOf, cardPage, componentOf } from '../card/testCard.tsx'
import { EditorStateStore } from '../views/EditorStateStore.ts'
import { boardDrag, boardTouch, mouse, mouseDrag } from './testInput.ts'

const { draw, find, events, handlers } = cardPage()
// By default nothing is reported beneath a pointer. The function also has to exist for `vi.spyOn`
// to replace it in the tests that need a component under a handle.
document.elementsFromPoint = () => []
// The store is shared by the whole module, so a text left open by one test would still be open in
// the next. Views may be listening, hence `act`.
afterEach(() => act(() => EditorStateStore.editText(undefined)))

/**
 * The places in the tests are worked out from these boxes: a covers 20 to 120 both ways, b covers
 * 520 to 620 across and 420 to 520 down, and c lies below a at the height of b.
 */
const a = componentOf('a', 'shape', {}, { left: 20, top: 20, width: 100, height: 100 })
const b = componentOf('b', 'shape', { targetId: 'B' }, { left: 520, top: 420, width: 100, height: 100 })
const c = componentOf('c', 'shape', {}, { left: 20, top: 420, width: 100, height: 100 })
const g = componentOf('g', 'group', { components: ['b', 'c'] })
/**
 * The blob is replaced as a whole and the box of a is kept. Actions refer to components by
 * `targetId`, so the capital 'A' here is what operations name, while events are told with the id
 * 'a'.
 */
const acting = (actions: ComponentActions): Component => ({ ...a, blob: { targetId: 'A', actions } })

/**
 * The order of the spreads matters: a test's props override the defaults and the recording
 * handlers, but the model always comes from `components`. A selection told in an event does not
 * come back by itself; a test that needs it draws again with new `selectedComponents`.
 */
const show = (components: Component[], props: CardViewProps = {}) =>
  draw(
    <CardView
      {...handlers}
      {...{ editable: true, textEditable: true, contextMenuEnable: true, mode: CARD_MODES.BUILDER, ...props }}
      model={cardOf('c', components)}
    />,
  )
const present = (components: Component[], props?: CardViewProps) =>
  show(components, { mode: CARD_MODES.PRESENTER, ...props })
const viewOf = (id: string) => find(`[data-component-id="${id}"]`)!
const anchor = (role: string) => find(`[data-anchor-role="${role}"]`)!

/** Each event in a line: the ids that it is about, or where it puts them. */
function told(): string[] {
  // All events of the test so far are listed, so an expectation also fails on one that is told too
  // much.
  return events.map(({ type, data = {} }) => {
    // Wrapping and flattening brings a single component, a list and no subject at all to one list.
    const subjects = [data.component ?? data.components ?? []].flat() as (Component | StyleChange)[]
    const name = (subject: Component | StyleChange) => {
      if (!('componentId' in subject)) return subject.id
      const { id, styles } = (subject as StyleChange).component
      // A visibility hides the place, so a change that sets it reads 'b hidden' and any other
      // reads like 'a 90,50'.
      return `${id} ${styles.visibility ?? `${styles.left},${styles.top}`}`
    }
    return `${type.replace('component:', '')} ${subjects.map(name).join(' ')}`.trim()
  })
}

// The pointer goes 70 right and 30 down, so a ends at 20 + 70 and 20 + 30. The
// `selectedComponents` still hold b throughout, which shows that the drag does not wait for the
// new selection to be handed in.
test.each([mouseDrag, boardDrag])('a press selects and drags at once, and the release tells once', async (drag) => {
  await show([a, b], { selectedComponents: [b] })
  await act(async () => drag(viewOf('a'), [50, 50], [120, 80]))
  expect(told()).toEqual(['clear_selection b', 'select a', 'batch_styles_update a 90,50'])
})

test('a new text box goes where the card is pressed before the first letter, and stays open', async () => {
  const text = { ...componentOf('t', 'text', { content: '' }, { left: 50, top: 50 }), _focusOnCreate: true }
  await show([a, text], { selectedComponents: [text] })
  expect(EditorStateStore.editingId).toBe('t')
  // The box takes the pressed 300 as its left, and its top lies 40 above the pressed 400. Nothing
  // but the move may be told: no deselection, and the text is still being edited.
  await act(async () => mouseDrag(find('.ov-card-background')!, [300, 400]))
  expect([told(), EditorStateStore.editingId]).toEqual([['batch_styles_update t 300,360'], 't'])
})

test('a drag shows copies, and a cancelled touch puts all back', async () => {
  await show([a, b], { selectedComponents: [a] })
  boardTouch(viewOf('a'), 'touchstart', [50, 50])
  boardTouch(viewOf('a'), 'touchmove', [120, 50])
  // The copy stands at 20 + 70 while the finger is down. No event goes with it, so a cancelled
  // touch has only the picture to put back.
  expect(viewOf('a').style.left).toBe('90px')
  boardTouch(viewOf('a'), 'touchcancel', [120, 50])
  expect([viewOf('a').style.left, told()]).toEqual(['20px', []])
})

// The first finger moves on to 120 after the second has come and gone. Where the drag was ended, a
// is back at 20px and ignores that move; where the second finger is another person's, a follows to
// 20 + 70 = 90px. b reads 520px in every row, so only a tells the cases apart.
test.each<[string, CardViewProps, string[]]>([
  ['ends a drag while building', {}, ['20px', '520px']],
  ['ends one on a zoomed card', { mode: CARD_MODES.PRESENTER, view: { scale: 1, move() {} } }, ['20px', '520px']],
  ["ends one on a student's device", { mode: CARD_MODES.LEARNER }, ['20px', '520px']],
  ["is somebody else's before a class", { mode: CARD_MODES.PRESENTER }, ['90px', '520px']],
])('a second finger %s', async (_, props, places) => {
  await show([a, b], { selectedComponents: [a], ...props })
  boardTouch(viewOf('a'), 'touchstart', [50, 50])
  boardTouch(viewOf('a'), 'touchmove', [100, 50])
  boardDrag(viewOf('b'), [550, 450], [300, 300], { identifier: 2 })
  boardTouch(viewOf('a'), 'touchmove', [120, 50])
  expect([viewOf('a').style.left, viewOf('b').style.left]).toEqual(places)
})

test('a second finger that begins on a handle leaves the piece as it is', async () => {
  await show([a], { selectedComponents: [a], mode: CARD_MODES.LEARNER })
  boardTouch(viewOf('a'), 'touchstart', [50, 50])
  // The second finger goes through a whole drag on the handle, release included, and neither a
  // resize nor the move begun by the first may be told.
  await act(async () => boardDrag(anchor('resize-anchor-BR'), [120, 120], [300, 150], { identifier: 2 }))
  expect(told()).toEqual([])
})

test.each([CARD_MODES.PRESENTER, CARD_MODES.LEARNER])(
  'a finger that rests on the ground holds up nobody',
  async (mode) => {
    await show([a, b], { mode })
    // This finger is never lifted. The other one carries its own identifier, and its drag of a
    // must still reach 20 + 70 = 90px.
    boardTouch(find('.ov-card-background')!, 'touchstart', [400, 300])
    boardTouch(viewOf('a'), 'touchstart', [50, 50], { identifier: 2 })
    boardTouch(viewOf('a'), 'touchmove', [120, 50], { identifier: 2 })
    expect(viewOf('a').style.left).toBe('90px')
  },
)

test('a drag of the ground moves the view of a zoomed card while presenting, and still selects with Shift', async () => {
  const move = vi.fn()
  await present([a, b], { view: { scale: 1, move } })
  const ground = find('.ov-card-background')!
  await act(async () => mouseDrag(ground, [400, 300], [360, 330]))
  // The view is told the distance, 360 - 400 and 330 - 300, and not the place of the pointer.
  expect([move.mock.lastCall, told()]).toEqual([[-40, 30], []])
  await act(async () => mouseDrag(ground, [700, 590], [600, 500], { shiftKey: true }))
  // With Shift the same ground draws a rectangle from 600 to 700 across and 500 to 590 down, which
  // meets the lower right corner of b. The count of 1 is the earlier drag, so the view has not
  // moved again.
  expect([move.mock.calls.length, told()]).toEqual([1, ['select b']])
})

test('two fingers that come at the same moment take nothing along', async () => {
  await show([a, b], { mode: CARD_MODES.LEARNER })
  const fingers = [1, 2].map((identifier) => ({ identifier, clientX: 50, clientY: 50 }))
  // Both fingers are in the one event, unlike in the tests above where the second arrives later.
  // No drag may begin, and the touch must not be refused, so that the browser can still use it for
  // a gesture of its own.
  const touch = Object.assign(new Event('touchstart', { bubbles: true, cancelable: true }), { changedTouches: fingers })
  act(() => void viewOf('a').dispatchEvent(touch))
  boardTouch(viewOf('a'), 'touchmove', [120, 50])
  expect([viewOf('a').style.left, touch.defaultPrevented]).toEqual(['20px', false])
})

// The card holds g, b, c and a, and b and c belong to g, so the walk has two stops: g, then a. The
// last column says whether the key is left to the browser, which then moves the focus out of the
// card.
test.each<[string, Component[], string, string[], boolean]>([
  ['Tab begins at the back, with a group as one', [], 'Tab', ['select g'], false],
  ['Tab goes on to the next', [g], 'Tab', ['clear_selection g', 'select a'], false],
  ['Tab leaves the card behind the last', [a], 'Tab', [], true],
  ['Shift and Tab go back', [a], 'Shift+Tab', ['clear_selection a', 'select g'], false],
  ['Shift and Tab leave the card before the first', [g], 'Shift+Tab', [], true],
  ['Enter opens the text', [a], 'Enter', [], false],
])('with the keys on the card, %s', async (_, selectedComponents, keys, expected, isLeft) => {
  await show([g, b, c, a], { selectedComponents })
  const capture = Object.assign(document.createElement('i'), { id: 'capture-element' })
  document.body.append(capture)
  const init = { key: keys.split('+').at(-1), shiftKey: keys.includes('Shift'), bubbles: true, cancelable: true }
  let isLeftToPage = false
  await act(async () => {
    // `dispatchEvent` returns false once a listener has called `preventDefault`, so true means
    // that the card did not take the key.
    isLeftToPage = capture.dispatchEvent(new KeyboardEvent('keydown', init))
  })
  capture.remove()
  expect([told(), isLeftToPage, EditorStateStore.editingId]).toEqual([
    expected,
    isLeft,
    keys === 'Enter' ? 'a' : undefined,
  ])
})

test('Escape ends the walk through a card at the menu of what is selected', async () => {
  await show([a, b], { selectedComponents: [a] })
  const capture = Object.assign(document.createElement('i'), { id: 'capture-element' })
  document.body.append(capture)
  act(() => void capture.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })))
  capture.remove()
  // Escape hands the focus to the menu's handle, so somebody who works with the keys goes on from
  // the selected component.
  expect(document.activeElement).toBe(anchor('context-menu-anchor'))
})

// With Shift the arrow moves the corner by 20. The shape takes that in width alone, 100 to 120.
// The picture keeps its proportions: its diagonal of 141.4214 becomes 121.4214, and divided by the
// root of 2 that is 85.8579 for both sides.
test.each<[string, Component, string, object]>([
  ['a shape grows to one side', a, 'ArrowRight', { width: 120, height: 100 }],
  ['a picture shrinks as a whole', { ...a, type: 'image' }, 'ArrowUp', { width: 85.8579, height: 85.8579 }],
])('by its corner and an arrow key, %s', async (_, component, key, size) => {
  await show([component], { selectedComponents: [component] })
  const corner = anchor('resize-anchor-BR')
  // The test page has no layout, so the handle is given its box by hand. Its middle is 120,120,
  // the lower right corner of the component, and from there the key's step is counted.
  corner.getBoundingClientRect = () => new DOMRect(114, 114, 12, 12)
  const press = new KeyboardEvent('keydown', { key, shiftKey: true, bubbles: true, cancelable: true })
  await act(async () => void corner.dispatchEvent(press))
  expect(events).toMatchObject([{ data: { components: [{ component: { styles: size } }] } }])
})

test("it snaps to another's edge, whose guide shows meanwhile", async () => {
  await show([a, b], { selectedComponents: [a] })
  mouse(viewOf('a'), 'mousedown', [50, 50])
  mouse(document.body, 'mousemove', [447, 80])
  // The pointer goes 397 right, which would put a at 417 and its right edge at 517. That is 3
  // short of b's left edge at 520, so a is pulled to 420. The guide stands at 520 and runs from
  // the top of a, now 50, to the bottom of b at 520.
  expect([viewOf('a').style.left, find('.ov-stage-guide')!.getAttribute('d')]).toEqual(['420px', 'M520 50V520'])
})

test('what a co-editor removes during a drag is left out at the release', async () => {
  await show([a, b], { selectedComponents: [a, b] })
  mouse(viewOf('a'), 'mousedown', [50, 50])
  // Drawing without b while the button is down plays the co-editor's removal. The drag has to
  // outlive the redraw, and b must not be in the update, or a component that is gone would be
  // changed.
  await show([a], { selectedComponents: [a] })
  // There was no move before this, so the place of the release alone has to give a its 90,50.
  await act(async () => mouse(document.body, 'mouseup', [120, 80]))
  expect(told()).toEqual(['batch_styles_update a 90,50'])
})

const group = componentOf('g', 'group', { components: ['a', 'b'] })

// The `selectedComponents` never change during a row, so the events are the whole result. Shift
// tells only the one component that comes or goes, without clearing the others. In the last row b
// is held by a co-editor and a is free, yet pressing a does nothing, since both belong to one
// group.
test.each<[string, Component[], CardViewProps, () => void, string[]]>([
  [
    'Shift adds',
    [a, b],
    { selectedComponents: [b] },
    () => mouseDrag(viewOf('a'), [50, 50], undefined, { shiftKey: true }),
    ['select a'],
  ],
  [
    'Shift takes out',
    [a, b],
    { selectedComponents: [a, b] },
    () => mouseDrag(viewOf('a'), [50, 50], undefined, { shiftKey: true }),
    ['clear_selection a'],
  ],
  ['a member selects its group', [a, b, group], {}, () => mouseDrag(viewOf('a'), [50, 50]), ['select g']],
  [
    'a rectangle selects what it meets',
    [a, b],
    {},
    () => mouseDrag(find('.ov-card-background')!, [700, 590], [600, 500]),
    ['select b'],
  ],
  [
    'a tap beside selects nothing',
    [a],
    { selectedComponents: [a] },
    () => mouseDrag(find('.ov-card-background')!, [700, 590]),
    ['clear_selection a'],
  ],
  ['the other mouse button does nothing', [a], {}, () => mouseDrag(viewOf('a'), [50, 50], [90, 90], { button: 2 }), []],
  [
    'a group is held with its member',
    [a, b, group],
    { userComponentSelections: { b: { firstName: 'Ada' } } },
    () => mouseDrag(viewOf('a'), [50, 50], [90, 90]),
    [],
  ],
])('%s', async (_, components, props, use, expected) => {
  await show(components, props)
  await act(async () => use())
  expect(told()).toEqual(expected)
})

// The held component has the ordinal 1 and covers 20 to 120 across. Its frame lets presses through
// only when the other component both overlaps it and lies above: 2 at the same place does, 0 lies
// beneath, and 2 at 300 is beside it.
test.each([
  ['lets through what lies on it', 20, 2, 'none'],
  ['bars what lies beneath it', 20, 0, 'auto'],
  ['bars a place with nothing else', 300, 2, 'auto'],
])("a co-editor's frame %s", async (_, left, ordinal, pointerEvents) => {
  const own = componentOf('t', 'text', {}, { left })
  await show(
    [
      { ...a, ordinal: 1 },
      { ...own, ordinal },
    ],
    { userComponentSelections: { a: { firstName: 'Ada' } } },
  )
  expect(anchor('selection-by-user').style.pointerEvents).toBe(pointerEvents)
})

// The middle of the shape is 70,70 and the handle is pressed straight above it. Going to 110 makes
// an angle of atan(40 / 70), about 29.74 degrees clockwise; going to 30 makes the same angle the
// other way, which leaves no transform at all.
test.each([
  ['the forbidden way', 30, ''],
  ['the allowed way', 110, 'rotate(29.7'],
])('what may turn clockwise only, dragged %s, has turned by its first move', async (_, x, turn) => {
  const actions = { restrictors: { rotateClockwise: true } }
  // The selected record is the plain a, without the restrictor. The rule therefore has to come
  // from the record on the card.
  await present([{ ...a, blob: { actions } }], { selectedComponents: [a] })
  mouse(anchor('rotate-anchor'), 'mousedown', [70, 0])
  mouse(document.body, 'mousemove', [x, 0])
  expect(viewOf('a').style.transform.slice(0, 11)).toBe(turn)
})

test('several are sized as one', async () => {
  await show([a, b], { selectedComponents: [a, b] })
  // The common frame runs from 20 to 620. Pulling its right side to 320 halves it, so b, which
  // began 500 from the left side, now begins 250 from it, at 270. The heights stay.
  await act(async () => mouseDrag(anchor('resize-anchor-RC'), [620, 270], [320, 270]))
  expect(told()).toEqual(['batch_styles_update a 20,20 b 270,420'])
})

test('a finger on a selected level line beside a handle sizes with the others', async () => {
  const line = componentOf('l', 'shape', { url: 'line' }, { left: 20, top: 200, x1: 20, y1: 200, x2: 120, y2: 200 })
  await show([a, line], { selectedComponents: [a, line] })
  vi.spyOn(document, 'elementsFromPoint').mockImplementation(() => [viewOf('l')])
  const besideHandle = anchor('resize-anchor-BC').previousElementSibling!
  // The frame is 20 to 200 down, and its lower side is the line itself. Dragging by 180 doubles
  // the height, so the line goes to 20 + 360 = 380 while the top of a stays. Were the line under
  // the finger to win, it would be moved instead of sized with the others.
  await act(async () => boardDrag(besideHandle, [85, 200], [85, 380]))
  expect(told()).toEqual(['batch_styles_update a 20,20 l 20,380'])
})

test('a turn shows its angle, and stores none', async () => {
  await show([a], { selectedComponents: [a] })
  mouse(anchor('rotate-anchor'), 'mousedown', [70, 0])
  // From straight above the middle at 70,70 to straight right of it is a quarter turn. The handle
  // of the menu is gone while the turn lasts.
  mouse(document.body, 'mousemove', [200, 70])
  expect([find('.ov-stage-angle')!.textContent, anchor('context-menu-anchor')]).toEqual(['90°', null])
  await act(async () => mouse(document.body, 'mouseup', [200, 70]))
  // The lists are matched by length as well, so the turn gives exactly one style change, the
  // rotation.
  expect(events.map(({ data }) => data!.components)).toMatchObject([
    [{ changes: { styles: [[{ value: 'rotate(90deg)' }]] } }],
  ])
})

test('a text opens at a tap once it is selected, and a shape at a double tap', async () => {
  const text = componentOf('t', 'text', { content: '<p>Hi</p>' })
  const tap = async (id: string) => {
    // One pixel of travel must still count as a tap and not as a drag.
    await act(async () => boardDrag(viewOf(id), [50, 50], [51, 50]))
    return EditorStateStore.editingId
  }
  await show([a, text], { selectedComponents: [a] })
  // The calls run in order, each reading the store after its tap. The text stays shut because it
  // is not yet in the selection that was handed in; the shape, though selected, needs the second
  // tap.
  expect([await tap('t'), await tap('a'), await tap('a')]).toEqual([undefined, undefined, 'a'])
  await show([a, text], { selectedComponents: [text] })
  expect(await tap('t')).toBe('t')
})

// The pairs are what is open after the first and after the second press. A mouse needs both, while
// one tap of a finger is enough.
test.each([
  ['a double press of the mouse', mouseDrag, [undefined, 't']],
  ['a tap', boardDrag, ['t', 't']],
] as const)('%s opens a selected text also where the handle at its corner lies over it', async (_, drag, opened) => {
  const text = componentOf('t', 'text', { content: '<p>Hi</p>' }, { width: 200, height: 100 })
  await show([a, text], { selectedComponents: [text] })
  // The handle receives the press, and this says that the text lies under it. The press ends where
  // it began, so it is no resize and may go to the text.
  vi.spyOn(document, 'elementsFromPoint').mockImplementation(() => [viewOf('t')])
  const press = async () => {
    await act(async () => drag(anchor('resize-anchor-TL'), [15, 15], [15, 15]))
    return EditorStateStore.editingId
  }
  expect([await press(), await press()]).toEqual(opened)
})

test('a finger beside the end of an arrow still has it where the arrow points at something', async () => {
  const arrow = componentOf('l', 'shape', { url: 'pointer' }, { x1: 400, y1: 400, x2: 125, y2: 70 })
  await show([a, arrow], { selectedComponents: [arrow] })
  vi.spyOn(document, 'elementsFromPoint').mockImplementation(() => [viewOf('a')])
  // The tip is at 125,70, just outside a, whose right edge is at 120. The finger lands at 115,70,
  // on a itself and 10 from the tip. The update must name the arrow, as a would otherwise be
  // dragged away from under it.
  const besideTip = document.querySelectorAll('[data-for-fingers]')[1]!
  await act(async () => boardDrag(besideTip, [115, 70], [115, 300]))
  expect(told()).toEqual([expect.stringMatching(/^batch_styles_update l /)])
})

test('Shift takes a thin line out of the selection also by its grip', async () => {
  const line = componentOf('l', 'shape', { url: 'line' }, { x1: 40, y1: 200, x2: 300, y2: 200 })
  await show([a, line], { selectedComponents: [a, line] })
  vi.spyOn(document, 'elementsFromPoint').mockImplementation(() => [find('[data-component-id="l"] .ov-shape__grip')!])
  // The press is 8 below the line, on the anchor that covers the whole selection. What lies under
  // the pointer there is the line's grip, and it has to lead back to the line, so that Shift takes
  // out l and not a.
  await act(async () => mouseDrag(anchor('translation-anchor'), [150, 208], undefined, { shiftKey: true }))
  expect(told()).toEqual(['clear_selection l'])
})

test('a finger moves the text that is being typed, which stays open, and a mouse selects its words', async () => {
  const text = componentOf('t', 'text', { content: '<p>Hi</p>' }, { left: 50, top: 50 })
  await show([a, text], { selectedComponents: [text] })
  await act(async () => {
    EditorStateStore.editText('t')
    // The editor's module is awaited inside `act`, so that the editable paragraph is on the page
    // when it is looked up next.
    await import('../views/CardTextEditor.tsx')
  })
  const words = find('[contenteditable="true"] p')!
  // With a mouse the same kind of drag belongs to the text, so no move may be told. The finger
  // below travels 100 and 30, and the box goes from 50,50 to 150,80.
  await act(async () => mouseDrag(words, [55, 60], [75, 60]))
  expect(told()).toEqual([])
  await act(async () => boardDrag(words, [55, 60], [155, 90]))
  expect([told(), EditorStateStore.editingId]).toEqual([['batch_styles_update t 150,80'], 't'])
})

test('before a class an anchored component stays while the others of the selection move', async () => {
  const stuck = acting({ restrictors: { anchorMove: true, anchorRotate: true } })
  await present([stuck, b], { selectedComponents: [stuck, b] })
  // One component that may not turn takes the turning handle from the whole selection, while
  // sizing is still offered.
  expect([anchor('rotate-anchor'), anchor('resize-anchor-BR') !== null]).toEqual([null, true])
  await act(async () => mouseDrag(viewOf('b'), [550, 450], [500, 400]))
  // Only b is in the update, at 520 - 50 and 420 - 50. The anchored one is left out and does not
  // hold the other back.
  expect(told()).toEqual(['batch_styles_update b 470,370'])
})

/**
 * Success and failure leave different traces in the events: b gets hidden, or a goes back to
 * 20,20, which is where it stands at the start.
 */
const dragged: ComponentActions = {
  trigger: { type: 'DRAG', target: 'B', success: [opHide('B')], failure: [opMove('A', 20, 20)] },
}

// Each drag starts at 50,50, so a drop at 560,460 puts a at 530,430, over b, and one at 250,50
// puts it at 220,20, far from it. A press without travel runs neither success nor failure. The
// clone's event is matched loosely, since its id is not known beforehand, but its order counts:
// the copy is made before a moves off.
test.each<[string, ComponentActions, [number, number], unknown[]]>([
  [
    'a click runs its action',
    { trigger: { type: 'CLICK', success: [opHide('B')] } },
    [50, 50],
    ['clear_selection', 'batch_styles_update b hidden'],
  ],
  [
    'a drop on the target succeeds',
    dragged,
    [560, 460],
    ['batch_styles_update a 530,430', 'batch_styles_update b hidden'],
  ],
  ['a wrong drop springs back', dragged, [250, 50], ['batch_styles_update a 220,20', 'batch_styles_update a 20,20']],
  ['a tap is no drop', dragged, [50, 50], []],
  [
    'a clone stays behind',
    { trigger: { type: 'DRAG', start: [opClone('A')] } },
    [250, 50],
    [expect.stringMatching(/^batch_create/), 'batch_update a 20,20', 'batch_styles_update a 220,20'],
  ],
])('before a class %s', async (_, actions, to, expected) => {
  await present([acting(actions), b])
  await act(async () => boardDrag(anchor('action-click'), [50, 50], to))
  expect(told()).toEqual(expected)
})

test('what reacts to a press is a button by its words, for keys and for clicks without a pointer', async () => {
  const text = { ...componentOf('a', 'text', { content: '<p>Show the answer</p>', targetId: 'A' }), styles: a.styles }
  text.blob.actions = { trigger: { type: 'CLICK', success: [opShow('B')] } }
  // The target starts hidden, so the action has something to show. The drawn card is not changed
  // by the events, which is why the second use below tells the same again.
  await show([text, { ...b, styles: { ...b.styles, visibility: 'hidden' } }], { mode: CARD_MODES.LEARNER })
  const button = anchor('action-click')
  const says = ['role', 'tabindex', 'aria-label'].map((name) => button.getAttribute(name))
  expect(says).toEqual(['button', '0', 'Show the answer'])
  const acts = ['clear_selection', 'batch_styles_update b visible']
  await act(async () => void button.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })))
  expect(told()).toEqual(acts)
  // A bare click, with no press before it, is what assistive software may send, and it has to run
  // the action just as a key does.
  await act(async () => void button.dispatchEvent(new MouseEvent('click', { bubbles: true })))
  expect(told()).toEqual([...acts, ...acts])
  // A browser follows a tap with a mouse press, unless that is refused. Another card may be there by the release.
  const press = Object.assign(new Event('touchstart', { bubbles: true, cancelable: true }), { changedTouches: [] })
  await act(async () => void button.dispatchEvent(press))
  expect(press.defaultPrevented).toBe(true)
})

/**
 * The `dragAndDrop` entry marks the box as one of an exercise. It covers 500 to 650 across and 400
 * to 500 down, and its ordinal of 9 puts it above the pieces that have none.
 */
const exercise = { targetId: 'B', actions: { builder: { dragAndDrop: {} } } }
const box = { ...componentOf('box', 'shape', exercise, { left: 500, top: 400, width: 150, height: 100 }), ordinal: 9 }
const word = componentOf('word', 'text', {}, { left: 20, top: 20, width: 460, height: 60 })
const map = componentOf('map', 'image', {}, { left: 100, top: 100, width: 600, height: 400 })
const named = { ...g, blob: { components: ['map', 'c'] } }
/**
 * The same word, already above the box's 9.
 */
const onBox = { ...word, ordinal: 10 }

// The last column is the new order from back to front, and empty where no reorder is told. The
// word sticks out far beyond the box and still counts. In the third row the whole group moves, but
// only c, which lands in the box, is put in front of it; the map stays behind.
test.each<[string, Component[], string, [number, number], string]>([
  ['a word comes to lie on it, however wide its frame is', [word, box], 'word', [510, 410], 'box word'],
  ['a map stays under it', [map, word, box], 'map', [510, 410], ''],
  ['of a map with names, the names come', [map, c, named, box], 'c', [510, 410], 'map g box c'],
  ['another box stays under its words', [{ ...box, id: 'B', ordinal: 8 }, box, onBox], 'box', [510, 410], ''],
  ['what ends beside it stays', [a, box], 'a', [300, 410], ''],
])('of what is dragged over the box of an exercise, %s', async (_, components, dragged, to, expected) => {
  await show(components)
  const { left, top } = components.find(({ id }) => id === dragged)!.styles
  // Pressing 5 inside the corner and letting go at 510,410 brings the upper left corner to
  // 505,405, just within the box. In the last row a ends at 395, well left of 500.
  await act(async () => mouseDrag(viewOf(dragged), [Number(left) + 5, Number(top) + 5], to))
  const { order = [] } = events.find(({ type }) => type === CARD_EVENT.REORDER_COMPONENTS)?.data ?? {}
  expect((order as Component[]).map(({ id }) => id).join(' ')).toBe(expected)
})

test('before a class a word comes to lie on the box there, and not in the lesson', async () => {
  await present([word, box])
  await act(async () => mouseDrag(viewOf('word'), [50, 50], [540, 440]))
  const isPlayed = true
  // The first event is the selection and is skipped. The move and the reorder must both carry the
  // mark; with only one of them marked, place and order would be treated differently.
  expect(events.slice(1)).toMatchObject([{ isPlayed }, { type: CARD_EVENT.REORDER_COMPONENTS, isPlayed }])
})

// The two overlap from the start, so overlap alone must not cause a reorder. First the box is
// selected as well and travels along; then only the size of the other changes. Two style updates
// in all, and nothing else, is the proof.
test('nothing is put into a box that moves along, or by being stretched', async () => {
  const near = componentOf('near', 'shape', {}, { left: 460, top: 360, width: 50, height: 50 })
  await show([near, box], { selectedComponents: [near, box] })
  await act(async () => mouseDrag(viewOf('near'), [505, 405], [520, 420]))
  await show([near, box], { selectedComponents: [near] })
  await act(async () => mouseDrag(anchor('resize-anchor-BR'), [510, 410], [530, 430]))
  const { BATCH_STYLES_UPDATE } = COMPONENT_EVENT
  expect(events.map(({ type }) => type)).toEqual([BATCH_STYLES_UPDATE, BATCH_STYLES_UPDATE])
})

test('one undo takes back the place of a word in the box, and that it came to the front', async () => {
  const lesson = { id: 'l', cards: [cardOf('c', [word, box])] } as Lesson
  const controller = new LocalLessonEditingController({ lesson })
  const { handleCardEvent: onCardEvent, handleComponentEvent: onComponentEvent } = controller
  // These handlers take the place of the recording ones, so the drag changes a real lesson and can
  // be undone in it.
  await show([word, box], { onCardEvent, onComponentEvent })
  await act(async () => mouseDrag(viewOf('word'), [50, 50], [540, 440]))
  // A function, because the lesson has to be read afresh after each step. The word has no ordinal
  // at first, which counts as 0.
  const lies = () => controller.lesson.cards[0]!.components.map(({ styles, ordinal = 0 }) => [styles.left, ordinal])
  expect(lies()).toEqual([
    [510, 10],
    [500, 0],
  ])
  // A single undo must bring back both the place, 510 to 20, and the ordinals, including the box's
  // 9. Were the move and the reorder two steps in the history, one of them would remain.
  await onCardEvent({ type: CARD_EVENT.HISTORY_CHANGE })
  expect(lies()).toEqual([
    [20, 0],
    [500, 9],
  ])
})

test('before a class a line stays with the shape that springs back', async () => {
  const line = componentOf(
    'l',
    'shape',
    { url: 'line', joinTail: 'a', joinTailVert: 0 },
    { x1: 20, y1: 20, x2: 9, y2: 9 },
  )
  await present([acting(dragged), b, line])
  await act(async () => boardDrag(anchor('action-click'), [50, 50], [250, 50]))
  // Without the line, the same wrong drop is told as two updates, to 220,20 and back. With a line
  // joined to the shape, neither may be told, for the shape or for the line.
  expect(told()).toEqual([])
})

// The two rows anchor in different places, one in the styles and one in the restrictors. In both
// the drag action has to win, and the drop lands at 530,430 on the target as it would without an
// anchor.
test.each([
  ['a sound, which came anchored,', { type: 'audio', styles: { ...a.styles, anchor: true } }, dragged],
  ['what was anchored later', {}, { ...dragged, restrictors: { anchor: true } }],
])('before a class %s is dragged where that is its action', async (_, more, actions) => {
  await present([{ ...acting(actions), ...more }, b])
  await act(async () => boardDrag(anchor('action-click'), [50, 50], [560, 460]))
  expect(told()).toEqual(['batch_styles_update a 530,430', 'batch_styles_update b hidden'])
})

test('the fill tool also colours a text box that the tool bar has coloured before', async () => {
  LessonToolStore.setFillColor('#ff0000')
  const look = { fill: 'rgba(0,0,255,0.5)', backgroundColor: 'rgba(0,0,255,0.5)', fillOpacity: 0.5 }
  const box = componentOf('t', 'text', { content: 'x' }, look)
  await show([box], { fillEnable: true, interactionMode: 'fill' })
  mouse(document.querySelectorAll('[data-anchor-role="fill"] path')[1]!, 'mousedown', [0, 0])
  const { styles } = events[0]!.data!.changes as { styles: PropertyChange[] }
  // The told changes are applied and the card drawn again, because what matters is the colour that
  // is seen. The new red must reach `backgroundColor` too and keep the half opacity of the blue
  // before it.
  await show([{ ...box, styles: applyChanges(box.styles, styles) }])
  expect(viewOf('t').style.backgroundColor).toBe('rgba(255, 0, 0, 0.5)')
})

test('the fill tool colours outline and inside, and the card through an open polyline', async () => {
  LessonToolStore.setFillColor('#ff0000')
  const open = componentOf(
    'p',
    'shape',
    { url: 'polyline' },
    {
      points: [
        { x: 0, y: 0 },
        { x: 9, y: 9 },
      ],
    },
  )
  await show([a, open], { fillEnable: true, interactionMode: 'fill' })
  // Each component offers two areas, the outline first and then the inside, so four presses are
  // made in the order a, then the polyline. An open polyline has no inside to fill, and its second
  // press colours the card.
  for (const path of document.querySelectorAll('[data-anchor-role="fill"] path')) mouse(path, 'mousedown', [0, 0])
  const [stroke, fill] = ['stroke', 'fill'].map((property) => ({
    changes: { styles: [{ property, value: '#ff0000' }] },
  }))
  expect(events.map(({ data }) => data)).toMatchObject([
    stroke,
    fill,
    stroke,
    { styles: { backgroundColor: '#ff0000' } },
  ])
})

test('while an action is edited a press picks, and moves nothing', async () => {
  const onActionSelectComponent = vi.fn()
  await show([a], {
    interactionMode: 'action',
    actionDecorations: { pickMode: 'show', a: { stroke: 'red' } },
    onActionSelectComponent,
  })
  // The pointer travels 40 both ways, and still there is one pick and no event. The decoration is
  // looked up by the component's id, which gives the red frame.
  mouseDrag(anchor('action-state'), [50, 50], [90, 90])
  expect([onActionSelectComponent.mock.calls, events, find('rect[stroke="red"]') !== null]).toEqual([[[a]], [], true])
})

test('the right button selects what lies under it, and opens its menu', async () => {
  const entries = () => document.querySelectorAll('.component-context-menu-wrapper [role="menuitem"]').length
  await show([a, b], { selectedComponents: [b] })
  await act(async () => mouse(viewOf('a'), 'contextmenu', [50, 50]))
  // The first press only asks for the selection to change, and no menu is there yet. It opens once
  // the card is drawn again with a selected, so the wish has to outlast that redraw.
  expect([told(), entries()]).toEqual([['clear_selection b', 'select a'], 0])
  await show([a, b], { selectedComponents: [a] })
  await act(async () => {})
  expect(entries()).toBeGreaterThan(0)
})

test('a mode chosen in the menu lasts until its entry, or another selection, ends it', async () => {
  const choose = (text: string) => {
    // A `detail` of 1 makes this a click of a pointer; one made by a key has 0.
    mouse(anchor('context-menu-anchor'), 'click', [0, 0], { detail: 1 })
    const entries = [...document.querySelectorAll<HTMLElement>('.component-context-menu-wrapper [role="menuitem"]')]
    act(() => entries.find(({ textContent }) => textContent === text)!.click())
    // The count of vertex handles shows whether the mode is on: the shape has 4 while its points
    // are edited, and none otherwise.
    return document.querySelectorAll('[data-anchor-role="vertex-anchor"]').length
  }
  await show([a, b], { selectedComponents: [a] })
  expect([choose('Edit points'), choose('Finish editing points'), choose('Edit points')]).toEqual([4, 0, 4])
  // Selecting b and coming back to a must not revive the mode, nor leave the menu open.
  await show([a, b], { selectedComponents: [b] })
  await show([a, b], { selectedComponents: [a] })
  expect([anchor('vertex-anchor'), find('.component-context-menu-wrapper')]).toEqual([null, null])
})

// The size comes from the points, 90 - 10 = 80 across and 50 - 10 = 40 down. In the second row the
// last press is 5 and 2 away from the first point, near enough to close the line there instead of
// adding a point.
test.each<[string, [number, number][], object | undefined]>([
  [
    'ends at a double click',
    [
      [10, 10],
      [90, 50],
      [90, 50],
    ],
    { polylineClosed: false, left: 10, width: 80, height: 40 },
  ],
  [
    'closes at its first point',
    [
      [10, 10],
      [90, 50],
      [40, 90],
      [15, 12],
    ],
    { polylineClosed: true, height: 80 },
  ],
  [
    'is dropped by Escape',
    [
      [10, 10],
      [90, 50],
    ],
    undefined,
  ],
])('a polyline %s', async (_, presses, styles) => {
  const onFinishPolyline = vi.fn()
  await show([], { constructingPolyline: true, onFinishPolyline })
  for (const place of presses) boardDrag(find('.ov-stage-surface')!, place, place)
  if (!styles) act(() => void document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' })))
  expect(events).toMatchObject(styles ? [{ type: 'component:create', data: { component: { styles } } }] : [])
  // The end is told exactly once, also when Escape drops the line and nothing is created.
  expect(onFinishPolyline).toHaveBeenCalledOnce()
})

// The whole list of icons is compared, so each row shows a single badge. Two anchors for moving
// and turning merge into one icon, and an action of the builder takes the place of the anchor.
test.each<[ComponentActions, number, string[]]>([
  [{ restrictors: { anchorMove: true } }, CARD_MODES.BUILDER, ['p-icon-anchor-move']],
  [{ restrictors: { anchorMove: true, anchorRotate: true } }, CARD_MODES.BUILDER, ['p-icon-anchor']],
  [{ restrictors: { anchor: true }, builder: { cloneOnDrag: {} } }, CARD_MODES.BUILDER, ['p-icon-linestyle-star']],
  [{ restrictors: { anchor: true }, builder: { goToCard: {} } }, CARD_MODES.PRESENTER, ['p-icon-gears']],
])('the badge of %j in mode %d', async (actions, mode, icons) => {
  await show([acting(actions)], { mode: mode as never, actionIndicatorEnable: true })
  expect([...find('.ov-action-indicator')!.children].map(({ className }) => className)).toEqual(icons)
})
