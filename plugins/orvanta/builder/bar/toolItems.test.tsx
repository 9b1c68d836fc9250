// @vitest-environment happy-dom

import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { registerPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { PenState } from '#lesson/stage/ink/PenState.ts'
import { EditorStateStore, type FocusedEditor } from '#lesson/stage/views/EditorStateStore.ts'
import { currentStyles, type EditorState, getDefaultTextStyle } from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { stateWith } from '#ui-kit/rich-text/core/testing.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { card, component } from '../testing/records.ts'
import { findButton, press, render } from '../testing/render.ts'
import { BuilderToolsBar, type BuilderToolsBarProps } from './BuilderToolsBar.tsx'

/**
 * The spies come before the given props, so a test can put its own handler in their place. Only
 * the spies made here are returned.
 */
async function showBar(props: BuilderToolsBarProps = {}) {
  const heard = { onModeSelect: vi.fn(), onToolEvent: vi.fn(), onToolDidActivate: vi.fn() }
  await render(<BuilderToolsBar selectedCard={card('c')} {...heard} {...props} />)
  return heard
}

function editText(html: string) {
  const editor = {
    editorState: stateWith(html),
    handleEditorBlur() {},
    // Writes the new state onto the same object, so a test can read `editor.editorState` after its
    // presses.
    handleExternalChange: (editorState: EditorState) => Object.assign(editor, { editorState }),
  }
  // The items need both: the editing id tells them that a text is open, and the focused instance
  // gives them its state.
  act(() => {
    EditorStateStore.editText('words')
    EditorStateStore.setFocusInstance(editor as unknown as FocusedEditor)
  })
  // The store outlives a test, so without this the items of the next one would still act on this
  // text.
  onTestFinished(() => {
    act(() => EditorStateStore.editText(undefined))
    EditorStateStore.setFocusInstance(null)
  })
  return editor
}

// Papyrus isn't among the families, so the button falls back to Open Sans. 18pt is 18 * 96 / 72 =
// 24 pixels, while 18px stays 18.
test.each([
  ['font-family: Verdana', 'Font Family Verdana'],
  ['font-family: Papyrus', 'Font Family Open Sans'],
  ['font-size: 18pt', 'Font Size 24'],
  ['font-size: 18px', 'Font Size 18'],
])('a selection in %s shows "%s"', async (style, name) => {
  // The bar is drawn before the text opens, so the buttons must also follow the change in the
  // store.
  await showBar()
  editText(`<p><span style="${style}">a[b]c</span></p>`)
  expect(findButton(name)).toBeDefined()
})

test('a picked font and size go to the selection; card notes have no size until then', async () => {
  await showBar({ editingCardNotes: true })
  const editor = editText('<p>a[b]c</p>')
  // The size button is found as plain "Font Size" because its value is blank for card notes
  // without a size. The family is picked by its name, "Lucida Sans", but the style holds the
  // longer value.
  await press('Font Family Open Sans', 'Lucida Sans', 'Font Size', '48')
  expect([...currentStyles(editor.editorState)].sort()).toEqual(['font-family_Lucida Sans Unicode', 'font-size_48px'])
})

// A pick sets the value and doesn't toggle it, so choosing 48 where the caret already has 48 must
// not take it away.
test('the size and colour that the caret has can be picked again, and stay', async () => {
  await showBar()
  const editor = editText('<p><span style="font-size: 48px; color: #ff0000">a|</span></p>')
  await press('Font Size 48', '48', 'Text Color', '#ff0000')
  expect([...currentStyles(editor.editorState)].sort()).toEqual(['color_#ff0000', 'font-size_48px'])
})

// The first text is only partly bold, so the press makes everything bold. The second is bold
// already and comes back as the same object, which is why one changed component is reported, in a
// single event.
test('while no text is open, all words of the selected texts change in one step', async () => {
  const onComponentEvent = vi.fn()
  const texts = [
    component('a', 'text', { blob: { content: '<p>one <strong>two</strong></p>' } }),
    component('b', 'text', { blob: { content: '<p><strong>three</strong></p>' } }),
  ]
  await showBar({ selectedComponents: texts, onComponentEvent })
  await press('Bold')
  const [{ data }] = onComponentEvent.mock.lastCall!
  expect(JSON.stringify(data.components)).toContain('<strong>one two</strong>')
  expect(data.components).toHaveLength(1)
  expect(onComponentEvent).toHaveBeenCalledOnce()
})

// The button shows 96 from the selected text, but `setsDefault` is false while a text with words
// is selected and not open. The default is compared with a number because sizes are stored as
// numbers.
test('the next text box takes the style of what was typed last, not of what is only selected', async () => {
  const texts = [component('a', 'text', { blob: { content: '<p><span style="font-size: 96px">one</span></p>' } })]
  await showBar({ selectedComponents: texts })
  expect(findButton('Font Size 96')).toBeDefined()
  expect(getDefaultTextStyle('font-size')).not.toBe(96)
})

test('a colour that is picked while nothing is selected is for the next text, and so is none', async () => {
  await showBar()
  // A function, since both values have to be read again after each press.
  const next = () => [
    getDefaultTextStyle('background-color'),
    findButton('Text Background Color')!.style.getPropertyValue('--ov-tool-color'),
  ]
  await press('Text Background Color', '#ffff32')
  // The button has the same colour in decimal: hexadecimal 32 is 50.
  expect(next()).toEqual(['#ffff32', 'rgb(255,255,50)'])
  await press('Text Background Color', 'transparent')
  expect(next()).toEqual(['', 'transparent'])
})

test('a colour that is picked in an empty text is also for the next one, as this may be left empty', async () => {
  await showBar()
  const editor = editText('<p>|</p>')
  await press('Text Color', '#ff0000')
  expect([...currentStyles(editor.editorState)]).toEqual(['color_#ff0000'])
  expect(getDefaultTextStyle('color')).toBe('#ff0000')
  // Black is what words have here anyway, so picking it clears the default instead of storing a
  // colour.
  await press('Text Color', '#000000')
  expect(getDefaultTextStyle('color')).toBe('')
})

// The shape holds words, so both picks go to them and the defaults stay empty. The next test has a
// shape without words, where a pick can set the default.
test('a colour that is picked for words is not for the next text', async () => {
  await showBar({ selectedComponents: [component('a', 'shape', { blob: { content: '<p>STOP</p>' } })] })
  await press('Text Color', '#ffffff', 'Text Background Color', '#ffff32')
  expect(['color', 'background-color'].map(getDefaultTextStyle)).toEqual(['', ''])
})

// White is kept as a default on a shape without a fill, but not on the dark one, where words would
// be white anyway. Black is likewise left out where it is the usual colour.
test.each([
  ['#000000', {}, ''],
  ['#ffffff', {}, '#ffffff'],
  ['#ffffff', { fill: '#2a2140' }, ''],
])('%s is a colour of its own only where words would have another', async (color, styles, next) => {
  await showBar({ selectedComponents: [component('a', 'shape', { styles })] })
  await press('Text Color', color)
  expect(getDefaultTextStyle('color')).toBe(next)
})

// In both rows the picked colour is the one that the card's background already gives. The
// highlight replaces that background behind "words", so only there must the colour be written out.
test.each([
  ['#000000', '#ffffff', '#012b97'],
  ['#ffffff', '#2a2140', '#ff0000'],
])(
  'of the words on a card, only the highlighted ones keep a picked %s that the card gives anyway',
  async (color, backgroundColor, highlight) => {
    const onComponentEvent = vi.fn()
    // The red on "All" shows that an older colour is removed, not merely left alone, when the
    // card's own colour is picked.
    const content = `<p><span style="color: red">All </span><span style="background-color: ${highlight}">words</span></p>`
    const selectedComponents = [component('a', 'text', { blob: { content } })]
    await showBar({ selectedCard: card('c', { styles: { backgroundColor } }), selectedComponents, onComponentEvent })
    await press('Text Color', color)
    const [{ data }] = onComponentEvent.mock.lastCall!
    expect(data.components[0].component.blob.content).toBe(
      `<p>All <span style="color: ${color}; background-color: ${highlight}">words</span></p>`,
    )
  },
)

// The component has content, but its type isn't one whose words the bar changes. The colour button
// stays on, as it can still choose a colour for the next text.
test('with no words to change, what would change them is off', async () => {
  await showBar({ selectedComponents: [component('page', 'embeddable', { blob: { content: '<p>Ours</p>' } })] })
  const isOff = (name: string) => findButton(name)!.disabled
  expect(['Bold', 'Align Left', 'Math Formula', 'Text Color'].map(isOff)).toEqual([true, true, true, false])
})

test('a fill colour takes the bucket in hand', async () => {
  const { onModeSelect } = await showBar()
  await press('Fill: Options', 'transparent')
  // `lastCall` is the list of arguments, so this expects a call with the mode alone.
  expect([LessonToolStore.fillColor, onModeSelect.mock.lastCall]).toEqual(['transparent', ['fill']])
})

test("the pen's width follows the slider and is reported at its release; the eraser has no colour", async () => {
  const { onToolEvent } = await showBar()
  await press('Pen', 'Pen Color', '#ff0000', 'Pen Width')
  const slider = document.querySelector<HTMLInputElement>('input[type=range]')!
  // Moving the slider changes the pen at once but reports nothing yet; the event for the width
  // comes with the release below.
  await act(async () => typeText(slider, '12'))
  expect(PenState).toMatchObject({ penColor: '#ff0000', penWidth: 12 })
  // React listens at the root, so the event has to bubble to reach the slider's handler.
  await act(async () => slider.dispatchEvent(new PointerEvent('pointerup', { bubbles: true })))
  // Each call has one event, so the flattened calls are the full list in order: one for the colour
  // and a single one for the width.
  expect(onToolEvent.mock.calls.flat()).toEqual([
    { type: 'penColor', mode: 'Pen', value: '#ff0000' },
    { type: 'penWidth', value: 12 },
  ])
  await press('Eraser')
  expect(findButton('Pen Color')).toBeUndefined()
})

// The menu is opened anew for each choice. Importing is reported as an activated tool and remains
// the last one reported, while editing changes the address.
test('a lesson with questions offers to edit them, and to import more', async () => {
  const { onToolDidActivate } = await showBar({ lesson: { id: 'l', cards: [card('c', { activityCount: 2 })] } })
  await press('Assessment', 'Import Questions', 'Assessment', 'Edit Questions')
  expect(onToolDidActivate.mock.lastCall?.[1]).toEqual({ name: 'IMPORT_LBA' })
  expect(location.hash).toBe('#!/assessment-builder/lesson/l')
})

test('the whiteboard can be saved and left on a card with an activity, after its last stroke is in', async () => {
  // Saving, leaving and the pending strokes all write to this one list, so it proves their order
  // and not just that they happened.
  const steps: string[] = []
  Object.assign(DesktopBridge, { lessonService: { saveLessonLocal: (as: boolean) => steps.push(`save ${as}`) } })
  vi.spyOn(DesktopBridge, 'exitWhiteboard').mockImplementation(async () => steps.push('exit'))
  // The function that comes back is run when the test ends, so this flush doesn't stay registered
  // for later tests.
  onTestFinished(registerPendingChanges(() => steps.push('flush')))
  await showBar({
    isWhiteboard: true,
    selectedCard: card('c', { components: [component('a', 'learningActivity')] }),
    readOnly: true,
  })
  await press('Exit', 'Save as Lesson', 'Exit', 'Exit Whiteboard')
  // The strokes are flushed before each of the two actions, not once for both.
  expect(steps).toEqual(['flush', 'save true', 'flush', 'exit'])
})

// The bar is drawn once without the recognition service and once with it. The bar's mode is the
// same selector mode for the whole tool; which kind of recognition was chosen is in `PenState`.
test('handwriting is marked for recognition only where the shell can read it', async () => {
  await showBar({ isWhiteboard: true })
  expect(findButton('Text Recognition Selector')).toBeUndefined()
  Object.assign(DesktopBridge, { recognitionService: {} })
  const { onModeSelect } = await showBar({ isWhiteboard: true })
  await press('Text Recognition Selector: Options', 'Math Recognition')
  expect([PenState.penMode, onModeSelect.mock.lastCall]).toEqual([
    'MATH_RECOGNITION',
    ['TEXT_RECOGNITION_SELECTOR_MODE'],
  ])
})
