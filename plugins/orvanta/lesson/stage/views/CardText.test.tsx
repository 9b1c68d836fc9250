// @vitest-environment jsdom

import { AllSelection, type EditorState } from 'prosemirror-state'
import { act } from 'react'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { setDefaultTextStyle } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import { toggleInlineStyle } from '#ui-kit/rich-text/core/inlineStyles.ts'
import { select } from '#ui-kit/rich-text/core/selectedBlocks.ts'
import { pretendLayout, type } from '#ui-kit/rich-text/core/testing.ts'
import { LocalLessonEditingController } from '../../commands/LocalLessonEditingController.ts'
import type { Component } from '../../model/Component.ts'
import { CardStage, type CardStageProps } from '../card/CardStage.tsx'
import { LessonStage } from '../card/LessonStage.tsx'
import { CARD_VIEW_MODE as MODE } from '../card/modes.ts'
import { flushPendingChanges, hasPendingChanges } from '../card/pendingChanges.ts'
import { showInStores } from '../card/showInStores.ts'
import { cardOf, cardPage, componentOf } from '../card/testCard.tsx'
import { EditorStateStore } from './EditorStateStore.ts'
import { growTo } from './TextComponentView.tsx'
import { styleAsNew } from './typingStyle.ts'
import './CardTextEditor.tsx'

const { draw, find, events, handlers } = cardPage()
// jsdom computes no layout, but ProseMirror measures its text, for instance to scroll to the
// selection.
pretendLayout()

const hello = componentOf('hello', 'text', { content: '<p>Hello</p>' })
const show = (components: Component[], props: CardStageProps = {}, id = 'a') =>
  draw(<CardStage cards={[cardOf(id, components)]} {...handlers} {...props} />)
/**
 * Works only while an editor is open, as it reads the one that has the focus.
 */
const editorState = () => EditorStateStore.getFocusInstance()!.editorState
/**
 * Goes in through the store, the way a tool's change does, and not as key presses.
 */
const write = (words: string) => act(() => EditorStateStore.updateState(type(editorState(), words)))
const reported = () => events.map(({ data }) => [data?.cardId, data?.changes])
/**
 * Leaves `old` open: a test that uses it checks the new text, not the one it was made from.
 */
const contentOf = (value: unknown) => ({ blob: [expect.objectContaining({ property: 'content', value })] })

/**
 * The text is first shown still and then chosen in the store. The editor is loaded lazily, so its
 * box may appear only some time after the choice.
 */
async function open(component: Component, props?: CardStageProps) {
  await show([component], props)
  await act(async () => EditorStateStore.editText(component.id))
  await vi.waitFor(() => expect(find('.ProseMirror')).not.toBeNull())
}

test('typing is reported two seconds after its first letter, and opening is no change', async () => {
  await open(hello)
  // Faked only now, because opening waits for the editor in real time. The flush then clears
  // whatever opening might have left, so that the two seconds count from the first letter below.
  vi.useFakeTimers()
  flushPendingChanges()
  expect(hasPendingChanges()).toBe(false)
  write(' you')
  vi.advanceTimersByTime(1999)
  // The second change doesn't restart the timer: ' you' at 0 and '!' at 1999 leave together at
  // 2000, as one report.
  write('!')
  expect([hasPendingChanges(), events]).toEqual([true, []])
  vi.advanceTimersByTime(1)
  expect(hasPendingChanges()).toBe(false)
  expect(reported()).toEqual([['a', contentOf('<p>Hello you!</p>')]])
})

// Each way out must flush the editor without the two seconds passing. In the first, card 'b' is
// already on the stage when the report is made, and it must still name 'a'.
test.each<[string, () => unknown]>([
  ['the card changes', () => show([], {}, 'b')],
  ['the stage goes', () => draw(null)],
  ['the page hides', () => window.dispatchEvent(new Event('pagehide'))],
  ['a tool ends the editing', () => act(() => EditorStateStore.blurCurrentEditor())],
])('typed text goes to its own card at once when %s', async (_, leave) => {
  await open(hello)
  write('!')
  await leave()
  expect(reported()).toEqual([['a', contentOf('<p>Hello!</p>')]])
})

test('the echo of a report leaves what was typed since; an undo replaces the text', async () => {
  await open(hello)
  write('1')
  flushPendingChanges()
  write('2')
  flushPendingChanges()
  // Both reports are still under way. 'Hello1' comes back first and is struck off the list, then
  // 'Hello12'. Taking the first for a foreign change would delete the '2'.
  for (const content of ['<p>Hello1</p>', '<p>Hello12</p>']) {
    await show([{ ...hello, blob: { content } }])
    expect(find('.ProseMirror')!.textContent).toBe('Hello12')
  }
  // This content is no report of ours, so it replaces the text. It also becomes the stored text
  // before the change is handled, which is why the flush adds no third event.
  await show([hello])
  flushPendingChanges()
  expect([find('.ProseMirror')!.textContent, events.length]).toEqual(['Hello', 2])
})

test('what was typed just before Undo is pressed leaves the screen, too', async () => {
  const controller = new LocalLessonEditingController({
    lesson: { id: 'lesson', cards: [cardOf('start', [], { type: 'SEGMENT' }), cardOf('a', [hello])] },
    onChange: () => showInStores(controller),
  })
  onTestFinished(() => controller.destroy())
  controller.setDefaultCardSelection()
  const { handleCardEvent, handleComponentEvent } = controller
  await draw(<LessonStage mode={MODE.BUILDER} onCardEvent={handleCardEvent} onComponentEvent={handleComponentEvent} />)
  await act(async () => EditorStateStore.editText(hello.id))
  await vi.waitFor(() => expect(find('.ProseMirror')).not.toBeNull())
  // Still unreported when Undo arrives. It has to reach the history first, or Undo would miss it
  // and the letter would stay in the editor.
  write('!')
  await act(async () => handleCardEvent({ type: CARD_EVENT.HISTORY_CHANGE }))
  expect(find('.ProseMirror')!.textContent).toBe('Hello')
})

test('what is written in another window arrives piece by piece', async () => {
  await open(hello)
  // Nothing is typed here, so each piece replaces the text at once. Reporting it back would make
  // two windows answer each other.
  for (const content of ['<p>Hello, c</p>', '<p>Hello, class</p>']) await show([{ ...hello, blob: { content } }])
  expect(find('.ProseMirror')!.textContent).toBe('Hello, class')
  flushPendingChanges()
  expect(events).toEqual([])
})

describe('the look that the tools show', () => {
  // The size and font that new text gets by default, in the form in which they are stored.
  const sized = (words: string) => `<p><span style="font-size: 36px; font-family: Open Sans">${words}</span></p>`
  const change = (step: (state: EditorState) => EditorState) =>
    act(() => EditorStateStore.updateState(step(editorState())))

  test.each<[string, string, () => unknown]>([
    ['a click into the new box', '', () => change((state) => select(state, 1))],
    [
      'everything was deleted',
      sized('Old'),
      () => change((state) => state.apply(state.tr.setSelection(new AllSelection(state.doc)).deleteSelection())),
    ],
  ])('stays after %s', async (_, content, step) => {
    // Without a delay each change is a report of its own, so the tests here look at the last one.
    await open(componentOf('new', 'text', { content }), { reportsAtOnce: true })
    await step()
    write('Hi')
    expect(reported().at(-1)).toEqual(['a', contentOf(sized('Hi'))])
  })

  test.each([
    ['a centred line', '<p style="text-align: center">', '</p>', '<p style="text-align: center">', '</p>'],
    ['a list', '<ul><li>', '</li></ul>', '<p>', '</p>'],
  ])('is that of a letter typed over all of %s', async (_, start, end, left, right) => {
    // Cuts off `<p>` and `</p>`, three and four characters, to leave the styled span for another
    // parent.
    const line = sized('Old').slice(3, -4)
    await open(componentOf('new', 'text', { content: `${start}${line}${end}` }), { reportsAtOnce: true })
    await change((state) => state.apply(state.tr.setSelection(new AllSelection(state.doc))))
    // 78 is the code of 'N'. With everything selected, ProseMirror inserts the letter of a
    // keypress itself, so this works without a browser's own text input. The list gives way to a
    // plain paragraph, while the centring stays.
    const press = new KeyboardEvent('keypress', { charCode: 78, bubbles: true })
    await act(() => void find('.ProseMirror')!.dispatchEvent(press))
    expect(reported().at(-1)).toEqual(['a', contentOf(`${left}${line.replace('Old', 'N')}${right}`)])
  })

  test('is that of a word composed over a whole table', async () => {
    const table = `<table><tbody><tr><td>${sized('Old')}</td><td>b</td></tr></tbody></table>`
    await open(componentOf('new', 'text', { content: table }), { reportsAtOnce: true })
    await change((state) => state.apply(state.tr.setSelection(new AllSelection(state.doc))))
    // Only announces the composition; the word itself follows through `write`. The look must be
    // taken from the old text before the table is gone.
    await act(() => void find('.ProseMirror')!.dispatchEvent(new CompositionEvent('compositionstart')))
    write('新')
    expect(reported().at(-1)).toEqual(['a', contentOf(sized('新'))])
  })

  test('is that of pasted text too, unless one of our editors gave it its size', () => {
    const copied = '<p>One <b>two</b></p><p><span style="font-size: 9px">three</span></p>'
    // ProseMirror puts this attribute on what it copies, and `styleAsNew` tells our own text by
    // it. Only then do the 9px of 'three' stay; from elsewhere they become 36px.
    const own = copied.replace('<p', '<p data-pm-slice="1 1 []"')
    const choose = (value: string) => {
      for (const name of ['BOLD', 'color', 'background-color']) setDefaultTextStyle(name, value)
    }
    // Styles picked ahead are meant for typing, so no red and no added bold may turn up in the
    // pasted text. They are shared by all tests and must be cleared afterwards.
    choose('red')
    onTestFinished(() => choose(''))
    expect(styleAsNew(copied)).toBe(`${sized('One <strong>two</strong>')}${sized('three')}`)
    expect(styleAsNew(own)).toBe(`${sized('One <strong>two</strong>')}${sized('three').replace('36', '9')}`)
  })

  test('has a colour that was picked ahead in one text only, the first that gets words', async () => {
    for (const name of ['color', 'background-color']) setDefaultTextStyle(name, '#ff0000')
    await open(componentOf('new', 'text'), { reportsAtOnce: true })
    // This box closes without a word and so doesn't use up the picked colours. The next one gets
    // 'Hi' in red, and the one after it is plain again.
    await act(() => EditorStateStore.blurCurrentEditor())
    const inRed = sized('Hi').replace('Sans', 'Sans; color: #ff0000; background-color: #ff0000')
    for (const expected of [inRed, sized('Hi')]) {
      await open(componentOf('new', 'text'), { reportsAtOnce: true })
      write('Hi')
      expect(reported().at(-1)).toEqual(['a', contentOf(expected)])
      await act(() => EditorStateStore.blurCurrentEditor())
    }
  })

  test('leaves a document that is pasted into an open text its own colours and centring', async () => {
    await open(componentOf('new', 'text'), { reportsAtOnce: true })
    // A background for the next typed letters, which must not spread to the pasted words.
    await change((state) => toggleInlineStyle(state, 'background-color_red', true))
    const html = '<p style="text-align: center">a <span style="color: #0000ff">b</span></p>'
    const clipboardData = { files: [], getData: (type: string) => (type === 'text/html' ? html : 'a b') }
    // A plain event with the clipboard's data attached, which is all that the editor reads from
    // it.
    const paste = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData })
    await act(async () => void find('.ProseMirror')!.dispatchEvent(paste))
    write('!')
    // The '!' typed after the paste goes on from 'b' and shares its blue. Both pieces also get the
    // default size and font, which the pasted HTML didn't name.
    const [plain, blue] = ['a ', 'b!'].map((words) => sized(words).slice(3, -4))
    const stored = `<p style="text-align: center">${plain}${blue!.replace('Sans', 'Sans; color: #0000ff')}</p>`
    expect(reported().at(-1)).toEqual(['a', contentOf(stored)])
  })
})

test("a theme's placeholder gives way to typing in its style, and no class sees it", async () => {
  // Two texts: the placeholder is what the lesson shows, while `content` is what the editor starts
  // from. Its bold blank is selected on opening, so the first letters replace it and take its
  // style.
  const template = { content: '<p><strong>&nbsp;</strong></p>', placeholder: '<p>Add a title</p>' }
  const title = componentOf('title', 'text', { content: template.placeholder }, { template })
  await show([title], { mode: MODE.PRESENTER })
  expect(find('.ov-component')).toBeNull()
  await open(title, { reportsAtOnce: true })
  write('Hi')
  // The order matters: first the words, then the removal of the template, by which the box stops
  // counting as a placeholder.
  expect(reported()).toEqual([
    ['a', contentOf('<p><strong>Hi</strong></p>')],
    ['a', { styles: [{ property: 'template', old: template }] }],
  ])
})

test('a new text opens for typing, once', async () => {
  const made = { ...componentOf('made', 'text'), _focusOnCreate: true }
  const selected = { selectedCard: { id: 'a' }, selectedComponents: [made] }
  await show([made], selected)
  expect(EditorStateStore.editingId).toBe('made')
  // Taking the stage away and showing the very same component again must not open it a second
  // time, although its `_focusOnCreate` is still set.
  await draw(null)
  await show([made], selected)
  expect([EditorStateStore.editingId, find('.ov-component')!.textContent]).toEqual([
    undefined,
    'Click here to add text',
  ])
})

test('tools hear the state at once and at each change, and get the selection as harmless markup', async () => {
  await open(componentOf('a', 'text', { content: '<p>&lt;img&gt;</p>' }))
  const listener = vi.fn()
  EditorStateStore.addListener(listener)
  expect(EditorStateStore.getCurrentSelectionText()).toBeUndefined()
  // Positions 1 to 6 span the five characters of '<img>'. They are text, so they must come out
  // escaped and not as an element.
  act(() => EditorStateStore.updateState(toggleInlineStyle(select(editorState(), 1, 6), 'color_red')))
  EditorStateStore.removeListener(listener)
  // Once on being added and once for the change.
  expect(listener).toHaveBeenCalledTimes(2)
  expect(EditorStateStore.getCurrentSelectionText()).toBe("<span style='color: red;'>&#60;img&#62;</span>")
})

test('a theme’s dark words stay dark in a shape that was dark before the fill tool made it light', async () => {
  const content = '<p><span style="color: #24222e">Half</span></p>'
  // The fill wins over the background: on white the theme's #24222e, which is rgb(36, 34, 46), can
  // be read and stays.
  const styles = { fill: '#ffffff', backgroundColor: '#1d2b4f' }
  await show([componentOf('a', 'shape', { url: 'rect', content }, styles)])
  expect(find('.ov-card-text span')!.style.color).toBe('rgb(36, 34, 46)')
})

test('a theme’s words take another ink when their shape is filled while they are typed', async () => {
  const content = '<p><span style="color: #24222e">Half</span></p>'
  const shapeOf = (fill: string) => componentOf('a', 'shape', { url: 'rect', content }, { fill })
  // The last span in document order is the innermost one around a single word, and so the one
  // whose colour is seen.
  const inkOfWords = () => [...document.querySelectorAll<HTMLElement>('.ProseMirror span')].at(-1)!.style.color
  await open(shapeOf('#ffffff'))
  expect(inkOfWords()).toBe('rgb(36, 34, 46)')
  // Only the fill differs, not the content. The editor has to be told to draw anew, as its text
  // hasn't changed.
  await show([shapeOf('#1d2b4f')])
  expect(inkOfWords()).toBe('rgb(255, 255, 255)')
})

test('texts and links in a light box or shape are dark, also on a dark card', async () => {
  const styles = { fill: '#ffff99' }
  const components = [componentOf('box', 'text', {}, styles), componentOf('form', 'shape', { url: 'rect' }, styles)]
  await draw(<CardStage cards={[cardOf('a', components, { styles: { backgroundColor: '#2a2140' } })]} {...handlers} />)
  // In the order card, text box, shape: the card keeps light ink on its dark ground, and each
  // light box sets its own dark ink over it.
  const inks = ['.ov-card-view', '.ov-text-box', '.ov-shape__text'].map((place) =>
    ['ink', 'link'].map((name) => find(place)!.style.getPropertyValue(`--ov-card-${name}`)),
  )
  const dark = ['var(--ov-text)', 'var(--ov-text-link)']
  expect(inks).toEqual([['#fff', 'var(--ov-text-on-inverse-muted)'], dark, dark])
})

test('a turned box grows away from its first line', () => {
  const turned = componentOf('a', 'text', {}, { left: 0, top: 0, transform: 'rotate(180deg)' })
  expect(growTo(turned, 200, 80)).toBeUndefined()
  // Turned by 180 degrees, the first line is at the lower edge, at 80. To keep it there, a box
  // that grows to 120 must reach from -40 to 80.
  expect(growTo(turned, 200, 120)).toEqual({ left: expect.closeTo(0), top: expect.closeTo(-40), height: 120 })
})
